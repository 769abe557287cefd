// A picture on a mesh as it is, whatever the light: emblems and signs in the world.
#shader Picture | cover
#color _BaseColor 1 1 1 1
#texture _BaseMap

#vertex
out vec2 at;
void main() {
  gl_Position = toScreen(position);
  at = uv * _BaseMapPlace.xy + _BaseMapPlace.zw;
}

#fragment
in vec2 at;
void main() {
  vec4 c = texture(_BaseMap, at);
  result = vec4(c.rgb * _BaseColor.rgb, c.a) * _BaseColor.a;
}
