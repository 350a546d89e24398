namespace Tirro.PlayAlong;

/// <summary>What the page is doing: loading, playing, pausing, or showing how it went.</summary>
internal abstract class KaraokeState
{
    /// <summary>Once a frame, as long as there is a song.</summary>
    public virtual void Tick(IKaraokeViewContent page, IKaraokeContent content) { }

    public virtual void OnEnter(IKaraokeViewContent page) { }

    public virtual void OnExit(IKaraokeViewContent page) { }
}
