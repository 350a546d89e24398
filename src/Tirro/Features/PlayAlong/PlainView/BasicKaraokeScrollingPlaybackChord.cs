namespace Tirro.PlayAlong;

/// A chord marker. Whoever derives from it draws it.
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

    /// From 0 to 1 while the chord is being struck.
    public virtual float Phase { get; set; }
}
