namespace Tirro.PlayAlong;

/// <summary>A chord marker. Whoever derives from it draws it.</summary>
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

    /// <summary>From 0 to 1 while the chord is being struck.</summary>
    public virtual float Phase { get; set; }
}
