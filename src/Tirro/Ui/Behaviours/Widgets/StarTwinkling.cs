namespace Tirro.Shell;

/// <param name="StarMaxSize">In parts of the star's own size, as is what it loses.</param>
/// <param name="WaitTime">Before it changes, in seconds.</param>
internal sealed record StarConfig(
    float StarMaxSize, float SizeDecreaseAmount, float WaitTime, float SizeTransitionTime, float StayTime);

/// <summary>A star that grows and pales by turns, never quite in step with others, and rests after some.</summary>
internal sealed class StarTwinkling : Behaviour
{
    /// <summary>There and back, each of which takes about four seconds.</summary>
    private const int Turns = 4;

    private static readonly Colour Warm = Theme.Colour("accent1");
    private static readonly Colour Pale = new(0.984f, 0.89f, 0.455f);

    public Ease SelectedAnimationInCurve { get; init; } = Ease.InOutSine;

    public Ease SelectedAnimationOutCurve { get; init; } = Ease.InOutSine;

    public void BeginStarAnimation(StarConfig config)
    {
        var (seconds, small) = (config.SizeTransitionTime, config.StarMaxSize - config.SizeDecreaseAmount);
        var look = Object.Require<Icon>();
        new Sequence(Rect).Wait(config.WaitTime)
            .Append(Grow(small, SelectedAnimationInCurve)).Join(look.TweenColour(Warm, seconds))
            .Append(Grow(config.StarMaxSize, SelectedAnimationInCurve)).Join(look.TweenColour(Pale, seconds))
            .Wait(config.StayTime)
            .Append(Grow(small, SelectedAnimationOutCurve)).Join(look.TweenColour(Warm, seconds))
            .Append(Grow(small - config.SizeDecreaseAmount, SelectedAnimationOutCurve))
            .Wait(config.StayTime + 0.05f + 0.1f * Stage.Running.Random.Fraction)
            .Repeat(Turns, LoopKind.BackAndForth).Play();

        Tween Grow(float size, Ease ease) => Rect.TweenScale(size, seconds).Ease(ease);
    }
}
