namespace Engine;

/// <summary>Plays something, and can go on without being heard.</summary>
public interface ISounding
{
    bool IsMuted { get; set; }
}
