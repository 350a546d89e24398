namespace Engine;

/// <summary>A component that plays sound, and can be muted while it continues.</summary>
public interface ISoundPlayer
{
    bool IsMuted { get; set; }
}
