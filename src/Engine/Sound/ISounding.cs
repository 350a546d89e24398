namespace Engine;

/// Plays something, and can go on without being heard.
public interface ISounding
{
    bool IsMuted { get; set; }
}
