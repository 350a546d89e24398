namespace Engine;

public enum TextureWrap
{
    /// <summary>The pixels at the edge are repeated.</summary>
    Clamp,
    Repeat,
    Mirror,
}
