namespace Engine;

/// <summary>A vertex. X and y of the first coordinate are the position in the texture, as fractions from its lower
/// left. The graphic defines the others.</summary>
public record struct Vertex(Vector3 Position, Colour32 Colour, Vector4 Uv0 = default)
{
    public Vector4 Uv1;
    // Not used today.
    public Vector4 Uv2;
    public Vector4 Uv3;

    public Vertex(Vector2 position, Colour32 colour, Vector2 uv = default)
        : this(new Vector3(position, 0), colour, new Vector4(uv, 0, 0)) { }
}
