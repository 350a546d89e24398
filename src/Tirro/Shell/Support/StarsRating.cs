namespace Tirro.Shell;

using Orvo.Core;

/// <summary>The stars that a learner gives the application. Many lead to its store, few to those who can make it
/// better.</summary>
public sealed class StarsRating : Behaviour
{
    private const float GrowTime = 0.2f;
    private const float FadeTime = 0.1f;
    private const int Shakes = 10;

    private Tween? _shakeSeq;

    /// <summary>From so many on the store may hear of it.</summary>
    public int MinRatingForStore { get; init; }

    /// <summary>First to last.</summary>
    public required IReadOnlyList<SceneObject> Graphics { get; init; }

    public bool UseAnimations { get; init; }

    public string ToNativeRatingText { get; init; } = "";

    public SceneEvent<bool> UserRatedLessThanMaximum { get; } = new();

    public SceneEvent OnNavigateNativeRating { get; } = [];

    public SceneEvent OnNavigateStoreRating { get; } = [];

    /// <summary>Whoever gives few stars tells those who can make it better.</summary>
    public SceneEvent OnRequestEmail { get; } = [];

    public SceneEvent OnAppearAnim { get; } = [];

    public void SetStars(int amount)
    {
        HandleVisibility(amount);
        UserRatedLessThanMaximum.Raise(amount < MinRatingForStore);
        _shakeSeq?.Kill();
    }

    public void HandleVisibility(int amount)
    {
        for (var i = 0; i < Graphics.Count; i++)
        {
            if (!UseAnimations)
            {
                Graphics[i].Active = i < amount;
            }
            else
            {
                Graphics[i].Rect.TweenScale(i == amount - 1 ? 1.1f : 1, GrowTime);
                Graphics[i].Require<Group>().TweenAlpha(i < amount ? 1 : 0, FadeTime);
            }
        }
    }

    /// <summary>The last one asks to be touched, for a while.</summary>
    public void ShakeStar()
    {
        var star = Graphics[^1].Rect;
        star.TweenScale(1.2f, GrowTime);
        _shakeSeq?.Kill();
        _shakeSeq = star.TweenRotation(4, GrowTime).Repeat(Shakes, LoopKind.BackAndForth);
    }

    public void NavigateToRating() =>
        (ToNativeRatingText == "true" ? OnNavigateNativeRating : OnNavigateStoreRating).Raise();

    public void ToStoreRating() => TirroLogic.Instance?.RequestStoreRating();

    /// <summary>A desktop has no way to rate from within the application.</summary>
    public void ToNativeRating() => ToStoreRating();

    public void ToFeedbackEmail() => TirroLogic.OnFeedback();

    protected override void StartStep()
    {
        if (UseAnimations)
        {
            CoroutineHost.InvokeDelayed(0.25f, () =>
            {
                if (Exists)
                    OnAppearAnim.Raise();
            });
        }
    }

    protected override void DisableStep() => _shakeSeq?.Kill();
}
