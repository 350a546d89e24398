namespace Tirro.PlayAlong;

/// <summary>A state of the play-along page: loading, playing, pausing or showing the result.</summary>
internal abstract class KaraokeState
{
    /// <summary>Called once a frame while a song is open.</summary>
    public virtual void Tick(IKaraokeViewContent page, IKaraokeContent content) { }

    public virtual void OnEnter(IKaraokeViewContent page) { }

    public virtual void OnExit(IKaraokeViewContent page) { }
}
