namespace Tirro.PlayAlong;

/// <summary>One row of a song that scrolls while it plays. Subclasses fill it.</summary>
internal class ScrollingPlaybackSection(SceneObject row)
{
    private readonly Group? _group = row.Get<Group>();
    private bool _invisible;

    public SceneObject Object => row;

    public float Alpha
    {
        get => _group?.Alpha ?? 1;
        set => _group?.Alpha = _invisible ? 0 : value;
    }

    /// <summary>Keeps the row hidden, whatever its alpha.</summary>
    public bool Invisible
    {
        get => _invisible;
        set
        {
            _invisible = value;
            if (value)
                Alpha = 0;
        }
    }
}
