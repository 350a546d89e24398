namespace Tirro.PlayAlong;

/// <summary>What the page is doing: loading, playing, pausing, or showing how it went.</summary>
internal abstract class KaraokeState
{
    /// <summary>Once a frame, as long as there is a song.</summary>
    public virtual void Tick(TirrookeViewContent page, IKaraokeContent content) { }

    public virtual void OnEnter(TirrookeViewContent page) { }

    public virtual void OnExit(TirrookeViewContent page) { }
}
