namespace Engine;

/// <summary>Plays tweens and calls at their times on a common timeline, in seconds.</summary>
public sealed class Sequence : Tween
{
    private readonly List<Item> _items = [];

    /// <summary>The position on the timeline. It starts below 0, so that the first step also passes the calls at
    /// 0.</summary>
    private float _timelinePosition = -1;

    /// <summary>The start of the tween that was added last, with which the next one can begin together.</summary>
    private float _lastStart;

    private int _loop;

    public Sequence(object? target = null) : base(target, 0) { }

    private readonly record struct Item(float Start, Tween? Tween, Action? Call)
    {
        public float End => Start + (Tween?.Duration ?? 0);
    }

    /// <summary>Adds a tween after all others.</summary>
    public Sequence Append(Tween tween) => Insert(LoopSeconds, tween);

    /// <summary>Adds a tween that starts together with the one that was added last.</summary>
    public Sequence Join(Tween tween) => Insert(_lastStart, tween);

    /// <summary>Adds a tween that starts at this time.</summary>
    public Sequence Insert(float at, Tween tween)
    {
        Contract.Precondition(!float.IsInfinity(tween.Duration), "An endless tween can't stand in a sequence.");
        tween.Pause();
        _lastStart = at;
        var start = at + tween.StartDelay;
        Add(new Item(start, tween, null));
        LoopSeconds = Math.Max(LoopSeconds, start + tween.Duration);
        return this;
    }

    /// <summary>Adds a pause after all others.</summary>
    public Sequence Wait(float seconds)
    {
        _lastStart = LoopSeconds;
        LoopSeconds += seconds;
        return this;
    }

    /// <summary>Adds a call after all others.</summary>
    public Sequence Call(Action call) => CallAt(LoopSeconds, call);

    public Sequence CallAt(float at, Action call)
    {
        Add(new Item(at, null, call));
        LoopSeconds = Math.Max(LoopSeconds, at);
        return this;
    }

    private protected override void Apply(float position, int loop, bool forced, bool withCallbacks)
    {
        if (loop != _loop)
        {
            // First plays the rest of the finished loop, which the last frame didn't reach.
            var finished = LoopKind == LoopKind.BackAndForth && _loop % 2 == 1 ? 0 : LoopSeconds;
            Move(finished, forced, withCallbacks);
            if (LoopKind != LoopKind.BackAndForth)
                Move(0, forced: true, withCallbacks: false);
            _loop = loop;
        }

        Move(position, forced, withCallbacks);
    }

    private void Add(Item item)
    {
        var after = _items.FindLastIndex(i => i.Start <= item.Start);
        _items.Insert(after + 1, item);
    }

    /// <summary>Moves along the timeline in either direction, and plays what lies between.</summary>
    private void Move(float to, bool forced, bool withCallbacks)
    {
        var from = _timelinePosition;
        // Back at 0, the calls there have to run again when the sequence is played forwards.
        _timelinePosition = to == 0 && (to < from || !withCallbacks) ? -1 : to;
        if (to < from)
            MoveBackward(from, to, forced, withCallbacks);
        if (to >= from || forced)
            MoveForward(from, to, forced, withCallbacks);
    }

    private void MoveBackward(float from, float to, bool forced, bool withCallbacks)
    {
        for (var i = _items.Count - 1; i >= 0; i--)
        {
            var item = _items[i];
            if (item.Tween is { IsOver: false, HasBegun: true } tween && item.End > to)
                tween.MoveAsPart(Math.Clamp(to - item.Start, 0, tween.Duration), forced, withCallbacks);
            else if (withCallbacks && item.Start >= to && item.Start < from)
                item.Call?.Invoke();
        }
    }

    private void MoveForward(float from, float to, bool forced, bool withCallbacks)
    {
        for (var i = 0; i < _items.Count && _items[i].Start <= to; i++)
        {
            var item = _items[i];
            // Tweens that had ended before stay untouched, since other code may have moved their target since.
            if (item.Tween is { IsOver: false } tween && (forced || item.End >= from || !tween.HasBegun))
                tween.MoveAsPart(Math.Min(to - item.Start, tween.Duration), forced, withCallbacks);
            else if (withCallbacks && item.Start > from)
                item.Call?.Invoke();
        }
    }
}
