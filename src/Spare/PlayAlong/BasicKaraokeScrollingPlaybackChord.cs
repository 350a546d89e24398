namespace Spare;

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

    /// <summary>The progress of the emphasis that a marker gets when its chord is struck, from 0 to 1.</summary>
    public virtual float Phase { get; set; }
}
