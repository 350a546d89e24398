namespace Engine;

/// Goes on without being heard.
public interface ISounding
{
    bool IsMuted { get; set; }
}
