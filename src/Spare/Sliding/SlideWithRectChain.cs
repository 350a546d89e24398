/*
 * Steps an object through a chain of rectangles by index. Next and Previous share Move, which
 * animates and ignores further calls until the animation completes, while SetToState jumps at once
 * and may interrupt it. Both clamp the index, so TargetChain needs at least one entry.
 */
namespace Spare;

/// <summary>Moves its object along the positions of several other rectangles.</summary>
public sealed class SlideWithRectChain : Behaviour
{
    private bool _blockOverlapTransitions;

    public SceneEvent OnMoveStart { get; init; } = new();

    public SceneEvent OnMoveEnd { get; init; } = new();

    /// <summary>The duration of a movement in seconds.</summary>
    public float SwitchDuration { get; init; } = 0.3f;

    public required IReadOnlyList<RectNode> TargetChain { get; init; }

    public Ease AppearEase { get; init; } = Ease.InSine;

    public Ease DisappearEase { get; init; } = Ease.OutSine;

    /// <summary>The index of the current position.</summary>
    public int StartIndex { get; set; }

    public void Next() => Move(StartIndex + 1, AppearEase);

    public void Previous() => Move(StartIndex - 1, DisappearEase);

    public void SetToState(int index)
    {
        StartIndex = Math.Clamp(index, 0, TargetChain.Count - 1);
        Stage.Running.Tweens.Kill(Rect);
        Placement.FromRect(TargetChain[StartIndex]).ApplyTo(Rect);
        // The killed animation may not run its callback, so the flag is released here; otherwise
        // Next and Previous could stay blocked.
        _blockOverlapTransitions = false;
    }

    protected override void StartStep() => SetToState(StartIndex);

    private void Move(int index, Ease ease)
    {
        if (_blockOverlapTransitions)
            return;
        _blockOverlapTransitions = true;
        // Handlers still see the old StartIndex here.
        OnMoveStart.Raise();
        // At the end of a chain of 3, Next clamps 3 to 2: the target stays the same, but the
        // events are still raised.
        StartIndex = Math.Clamp(index, 0, TargetChain.Count - 1);
        Placement.FromRect(TargetChain[StartIndex]).ApplyAnimated(Rect, SwitchDuration, ease, () =>
        {
            _blockOverlapTransitions = false;
            OnMoveEnd.Raise();
        });
    }
}
