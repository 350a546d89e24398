using Promise = Orvo.Core.Promise;

namespace Orvo.UI.Visual;

/// <summary>Blurs and darkens what lies behind it.</summary>
public sealed class BackgroundBlur : BackgroundBlurBase
{
    /// <summary>The blur, which covers the whole screen.</summary>
    public required BackdropBlur BlurScreen { get; init; }

    /// <summary>The duration of fading in or out, in seconds.</summary>
    public float Duration { get; init; } = 0.5f;

    public float BlurRadius { get; init; } = 3;

    /// <summary>The colour with which the background is multiplied.</summary>
    public Colour Darken { get; init; } = new(0.6f, 0.6f, 0.6f);

    public override float TransitionDuration => Duration;

    public override Promise Blur()
    {
        BlurScreen.Object.Active = true;
        return AnimateBlur(BlurRadius, Darken, "Blur");
    }

    public override Promise Unblur() => AnimateBlur(0, Colour.White, "Unblur").Then(() =>
    {
        BlurScreen.Object.Active = false;
    });

    private Promise AnimateBlur(float radius, Colour tint, string name)
    {
        Promise promise = new();
        Stage.Running.Tweens.Kill(BlurScreen);
        var material = BlurScreen.Material ??= new();
        // Setting the tint again writes it to the material, which has no colour yet if it is new.
        BlurScreen.Tint = BlurScreen.Tint;
        new Sequence(BlurScreen)
            .Insert(0, material.TweenNumber(BackdropBlur.RadiusName, radius, Duration))
            .Insert(0, material.TweenColour(BackdropBlur.TintName, tint, Duration))
            .Completed(promise.Resolve)
            .Killed(() => promise.Reject(new OperationCanceledException($"{name} animation aborted")));
        return promise;
    }
}
