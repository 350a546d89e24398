namespace Tirro.UI;

/// <summary>How a star twinkles. Sizes are relative to the star, and times are in seconds.</summary>
/// <param name="StarMaxSize">The maximum size.</param>
/// <param name="SizeDecreaseAmount">How much it shrinks.</param>
/// <param name="WaitTime">The time before it starts.</param>
internal sealed record StarConfig(
    float StarMaxSize, float SizeDecreaseAmount, float WaitTime, float SizeTransitionTime, float StayTime);

/// <summary>A star that grows and shrinks, slightly out of step with others, and stops after some time.</summary>
internal sealed class StarTwinkling : Behaviour
{
    /// <summary>The number of repetitions back and forth, each of which takes about four seconds.</summary>
    private const int Repetitions = 4;

    private static readonly Colour WarmColour = Theme.Colour("accent1");
    private static readonly Colour PaleColour = new(0.984f, 0.89f, 0.455f);

    public Ease SelectedAnimationInCurve { get; init; } = Ease.InOutSine;

    public Ease SelectedAnimationOutCurve { get; init; } = Ease.InOutSine;

    public void BeginStarAnimation(StarConfig config)
    {
        var seconds = config.SizeTransitionTime;
        var small = config.StarMaxSize - config.SizeDecreaseAmount;
        var icon = Object.GetOrAdd<Icon>();
        new Sequence(Rect).Wait(config.WaitTime)
            .Append(Grow(small, SelectedAnimationInCurve)).Join(icon.TweenColour(WarmColour, seconds))
            .Append(Grow(config.StarMaxSize, SelectedAnimationInCurve)).Join(icon.TweenColour(PaleColour, seconds))
            .Wait(config.StayTime)
            .Append(Grow(small, SelectedAnimationOutCurve)).Join(icon.TweenColour(WarmColour, seconds))
            .Append(Grow(small - config.SizeDecreaseAmount, SelectedAnimationOutCurve))
            .Wait(config.StayTime + 0.05f + 0.1f * Stage.Running.Random.NextFraction)
            .Repeat(Repetitions, LoopKind.BackAndForth).Play();

        Tween Grow(float size, Ease ease) => Rect.TweenScale(size, seconds).Ease(ease);
    }
}
