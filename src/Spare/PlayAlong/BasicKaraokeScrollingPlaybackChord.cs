namespace Tirro.PlayAlong;

/// <summary>The base of chord markers. Subclasses draw them.</summary>
internal class BasicKaraokeScrollingPlaybackChord(SceneObject marker)
{
    public SceneObject Object => marker;

    public virtual string Id
    {
        get;
        set
        {
            field = value;
            marker.Name = "Chord " + value;
        }
    } = "";

    /// <summary>How much of the time has passed in which the marker is emphasised after the chord was struck, from 0 to
    /// 1.</summary>
    public virtual float Phase { get; set; }
}
