namespace Tirro.Shell;

/// <summary>The stars of the rating popup. Many lead to the store, few to a mail to us.</summary>
public sealed class StarsRating : Behaviour
{
    private const float GrowSeconds = 0.2f;
    private const float FadeSeconds = 0.1f;
    private const int ShakeCount = 10;

    private Tween? _shakeSeq;

    /// <summary>The number of stars from which on the learner is sent to the store.</summary>
    public int MinRatingForStore { get; init; }

    /// <summary>The stars, from first to last.</summary>
    public required IReadOnlyList<SceneObject> Graphics { get; init; }

    public bool UseAnimations { get; init; }

    /// <summary>"true" if the learner rates in a dialog of the system.</summary>
    public string ToNativeRatingText { get; init; } = "";

    /// <summary>Raised when the learner chooses stars, with true if they are too few for the store.</summary>
    public SceneEvent<bool> UserRatedLessThanMaximum { get; } = new();

    /// <summary>Raised in place of <see cref="OnNavigateStoreRating"/> if the system has a dialog to rate in.</summary>
    public SceneEvent OnNavigateNativeRating { get; } = [];

    /// <summary>Raised when the learner gave many stars and wants to tell others.</summary>
    public SceneEvent OnNavigateStoreRating { get; } = [];

    /// <summary>Raised when the learner gave few stars and wants to write to us.</summary>
    public SceneEvent OnRequestEmail { get; } = [];

    /// <summary>Raised shortly after the stars have appeared.</summary>
    public SceneEvent OnAppearAnim { get; } = [];

    public void SetStars(int amount)
    {
        HandleVisibility(amount);
        UserRatedLessThanMaximum.Raise(amount < MinRatingForStore);
        _shakeSeq?.Kill();
    }

    /// <summary>Shows this many stars as filled.</summary>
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
                Graphics[i].Rect.TweenScale(i == amount - 1 ? 1.1f : 1, GrowSeconds);
                Graphics[i].GetOrAdd<Group>().TweenAlpha(i < amount ? 1 : 0, FadeSeconds);
            }
        }
    }

    /// <summary>Shakes the last star for a moment to draw attention to it.</summary>
    public void ShakeStar()
    {
        var star = Graphics[^1].Rect;
        star.TweenScale(1.2f, GrowSeconds);
        _shakeSeq?.Kill();
        _shakeSeq = star.TweenRotation(4, GrowSeconds).Repeat(ShakeCount, LoopKind.BackAndForth);
    }

    public void NavigateToRating() =>
        (ToNativeRatingText == "true" ? OnNavigateNativeRating : OnNavigateStoreRating).Raise();

    public void ToStoreRating() => TirroLogic.Instance?.RequestStoreRating();

    public void ToNativeRating() => TirroLogic.Instance?.RequestStoreRatingNative();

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
