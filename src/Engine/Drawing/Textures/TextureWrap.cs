namespace Engine;

/// <summary>How a texture is continued beyond its edges.</summary>
public enum TextureWrap
{
    /// <summary>The pixels at the edge are repeated.</summary>
    Clamp,
    Repeat,
    Mirror,
}
