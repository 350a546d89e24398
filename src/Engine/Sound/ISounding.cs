namespace Engine;

/// <summary>Something that plays, and can continue without being heard.</summary>
public interface ISounding
{
    bool IsMuted { get; set; }
}
