namespace Engine;

/// <summary>A component that plays sound, and can be muted while it continues.</summary>
public interface ISounding
{
    bool IsMuted { get; set; }
}
