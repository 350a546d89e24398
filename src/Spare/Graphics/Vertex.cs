namespace Engine;

/// <summary>A corner of a mesh's triangles.</summary>
/// <param name="Uv0">In x and y the position in the texture, as fractions from its lower left corner. Each type of
/// graphic decides what its other texture coordinates mean.</param>
public record struct Vertex(Vector3 Position, Colour32 Colour, Vector4 Uv0 = default)
{
    public Vector4 Uv1;
    public Vector4 Uv2;
    public Vector4 Uv3;

    public Vertex(Vector2 position, Colour32 colour, Vector2 uv = default)
        : this(new Vector3(position, 0), colour, new Vector4(uv, 0, 0)) { }
}
