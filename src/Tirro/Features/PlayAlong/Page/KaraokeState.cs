namespace Tirro.PlayAlong;

/// What the page is doing: loading, playing, pausing, or showing how it went.
internal abstract class KaraokeState
{
    /// Once a frame, as long as there is a song.
    public virtual void Tick(TirrookeViewContent page, IKaraokeContent content) { }

    public virtual void OnEnter(TirrookeViewContent page) { }

    public virtual void OnExit(TirrookeViewContent page) { }
}
