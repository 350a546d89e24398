namespace Engine;

/// <summary>Advances all playing tweens once a frame, in the order in which they began.</summary>
public sealed class Tweens
{
    private readonly List<Tween> _playing = [];

    internal bool IsAnyPlaying => _playing.Count > 0;

    /// <summary>Ends all tweens that change this object, or were started by it. With <paramref name="complete"/> they
    /// jump to their ends first.</summary>
    public void Kill(object targetOrOwner, bool complete = false)
    {
        for (var i = 0; i < _playing.Count; i++)
        {
            var tween = _playing[i];
            if (!ReferenceEquals(tween.Target, targetOrOwner) && !ReferenceEquals(tween.Owner, targetOrOwner))
                continue;
            if (complete)
                tween.Complete();
            tween.Kill();
        }
    }

    internal void Add(Tween tween)
    {
        if (!_playing.Contains(tween))
            _playing.Add(tween);
    }

    internal void Run(Clock clock)
    {
        var count = _playing.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = _playing[i];
            try
            {
                if (tween.IsTargetGone)
                    tween.Kill();
                if (!tween.IsPlaying)
                    continue;
                var isWaiting = !tween.HasBegun;
                tween.Advance(tween.IsUnscaled ? clock.UnscaledDelta : clock.Delta);
                if (isWaiting && tween is { HasBegun: true, PropertyName: not null })
                    KillOlder(tween);
            }
            catch (Exception error)
            {
                tween.Kill();
                LogOutput.WriteException(error, tween.Target?.ToString() ?? "Tween");
            }
        }

        _playing.RemoveAll(static t => t.IsOver || !t.IsPlaying);
    }

    /// <summary>Kills the tweens that have begun earlier and change the same property of the same object.</summary>
    private void KillOlder(Tween newest)
    {
        foreach (var tween in _playing.ToArray())
        {
            if (tween != newest && tween is { HasBegun: true, IsPlaying: true }
                && tween.PropertyName == newest.PropertyName && ReferenceEquals(tween.Target, newest.Target))
            {
                tween.Kill();
            }
        }
    }
}
