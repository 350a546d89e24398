using Modules.Audio;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>The profile's display of the Ukelevel, which is the learner's overall level. Claimed stars fly here, are
/// counted, and fill the bar.</summary>
internal sealed class ProfilePageUkeLevelDisplay
{
    /// <summary>The number of different sounds for stars. Further stars repeat the last one.</summary>
    private const int MaxSounds = 16;

    /// <summary>The time between the starts of two stars.</summary>
    private const float StarPauseSeconds = 0.1f;
    private const float StarFlightSeconds = 0.5f;

    /// <summary>The maximum time for all levels that the learner gains at once, in seconds. The bar is filled once for
    /// each.</summary>
    private const float MaxFillOverallTime = 5;
    /// <summary>The maximum time in which the bar is filled for one level, in seconds.</summary>
    private const float MaxSingleTime = 0.2f;

    private readonly TextLabel _level = Parts.Label("", "Heading 2", "white/default");
    private readonly TextLabel _missingStars = Parts.Label("", "Caption 1", "blue/100");
    private readonly TextLabel _stars = Parts.Label("", "Heading 2", "white/default",
        vertical: VerticalAlignment.Middle);
    private readonly Ring _ring = new() { Thickness = 7, Amount = 0, Colour = Theme.Colour("accent1") };
    private readonly ProgressBar _bar;
    private readonly SceneObject _starCounter;

    /// <summary>An empty object at the end of the filled part of the bar, for an effect there.</summary>
    private readonly SceneObject _barEnd =
        new("Bar end") { new RectNode { Anchor = new(0, 0.5f), SizeDelta = Vector2.Zero } };

    private int _currentStarCount;
    private int _currentLevel;

    /// <summary>The category whose stars the learner has just claimed.</summary>
    private ProfileProgressCategoryDisplay? _sourceCategory;
    private Sequence? _starAnimation;
    private Sequence? _barAnimation;

    public ProfilePageUkeLevelDisplay()
    {
        _stars.Wrap = false;
        _stars.MinSize = 10;
        var track = Colour.White.WithAlpha(0.2f);
        var bar = Progress.Bar(Anchored.Bottom(10, 24, 20), 0, "accent1", track);
        _bar = bar.GetOrAdd<ProgressBar>();
        _starCounter = new("Stars")
        {
            Anchored.TopRight(20, 36, 62, 44), Parts.Icon("star-filled", Anchored.Left(0, 24, 24), "accent1"),
            new SceneObject("Count") { Anchored.Inside(31, 0, 0, 0), _stars },
        };
        Object = new("Level")
        {
            new LayoutElement { Preferred = new(-1, 150) },
            new RoundedImage { Radius = 24, Gradient = Theme.Gradient("night"), Shadow = Theme.Elevation("2") },
            new SceneObject("Ornament") { RectNode.Fill(), new Mask { Radius = 24 }, BuildRings() },
            new SceneObject("Ring")
            {
                Anchored.TopLeft(20, 20, 76, 76), new Ring { Thickness = 7, Colour = track },
                new SceneObject("Done") { RectNode.Fill(), _ring },
                Parts.Icon("ukulele", Anchored.Middle(38, 38), "accent1"),
            },
            new SceneObject("Name") { Anchored.TopLeft(112, 34, 170, 32), _level },
            new SceneObject("Next") { Anchored.TopLeft(112, 66, 170, 20), _missingStars }, _starCounter, bar,
            new SceneObject("Bar effects") { Anchored.Bottom(10, 24, 20), _barEnd },
        };
    }

    public SceneObject Object { get; }

    /// <summary>Sets the category from which the next stars fly.</summary>
    public void SetStarSource(ProfileProgressCategoryDisplay category) => _sourceCategory = category;

    /// <summary>Shows the level and the stars. Stars that the learner has just claimed fly here first.</summary>
    public void ProcessUkeLevelDisplay(UkeLevelData data, bool isAnimated)
    {
        var level = Math.Max(1, data.UkeLevel);
        // Any change of the model calls this. If level and stars are the same, a running animation continues.
        if (isAnimated && (level, data.TotalStars) == (_currentLevel, _currentStarCount))
            return;
        var progress = ProgressionManager.Instance?.GetCurrentLevelCompletedPercentage(
            ProgressionCategory.UkuleleLevel, level) ?? 0;
        FinishAnimation();
        var gained = data.TotalStars - _currentStarCount;
        var source = _sourceCategory;
        _sourceCategory = null;
        if (isAnimated && source is not null && gained > 0)
            AnimateProgressGain(source, gained, level, progress, DescribeMissingStars(data.TotalStars));
        else
            Initialize(level, data.TotalStars, progress);

        _currentLevel = level;
        _currentStarCount = data.TotalStars;
    }

    private static SceneObject BuildRings()
    {
        var rings = new SceneObject("Rings") { Anchored.TopRight(42, 18, 0, 0) }.With(Parts.Waves(40, 0.8f, 3, 1));
        foreach (var ring in rings.GetAllBelow<Ring>())
            ring.Colour = Theme.Colour("accent1").WithAlpha(0.2f);
        return rings;
    }

    private void Initialize(int ukeLevel, int starCount, float progress)
    {
        _stars.Text = $"{starCount}";
        _level.Text = $"Ukelevel {ukeLevel}";
        _missingStars.Text = DescribeMissingStars(starCount);
        SetProgressBar(progress);
    }

    /// <summary>Returns a text with the number of stars that are missing until the next level, or "" if the rules
    /// haven't loaded.</summary>
    private static string DescribeMissingStars(int stars)
    {
        if (ProgressionManager.Instance?.ProgressionMetaData?.UkuleleLevelScaling is not { } scaling)
            return "";
        var level = scaling.ProcessXp(1, stars, out var gained);
        return $"Until next Ukelevel: {Math.Max(1, scaling.GetRequiredXpForLevel(level) - gained)}";
    }

    /// <summary>Ends a running animation, since stars can be claimed while earlier ones are still being
    /// counted.</summary>
    private void FinishAnimation()
    {
        _starAnimation?.Kill();
        _barAnimation?.Kill();
        _stars.Text = $"{_currentStarCount}";
        _level.Text = $"Ukelevel {_currentLevel}";
        _starCounter.Rect.Scale = _level.Rect.Scale = Vector2.One;
    }

    private void AnimateProgressGain(
        ProfileProgressCategoryDisplay source, int stars, int level, float progress, string missingStarsText)
    {
        var gain = _starAnimation = new(Object);
        for (var i = 0; i < stars; i++)
        {
            var index = i;
            var count = _currentStarCount + i + 1;
            gain.CallAt(i * StarPauseSeconds, () => AnimateStarMove(source));
            gain.CallAt(i * StarPauseSeconds + StarFlightSeconds, () => AnimateStarNumberChange(count, index));
        }

        gain.Insert(StarFlightSeconds, _starCounter.Rect.TweenScale(1.1f, 0.25f));
        gain.Insert((stars - 1) * StarPauseSeconds + StarFlightSeconds + 0.25f, _starCounter.Rect.TweenScale(1, 0.25f));
        var startLevel = _currentLevel;
        gain.CallAt(0.9f, () =>
        {
            _missingStars.Text = missingStarsText;
            AnimateProgressBar(progress, startLevel, level - startLevel);
        });
        gain.Play();
    }

    /// <summary>Lets a star fly to the total, above all cards of the page.</summary>
    private void AnimateStarMove(ProfileProgressCategoryDisplay source)
    {
        if (Object.Parent?.Parent is not { } page)
            return;
        var star = FilledStar.Setup(source.Category);
        page.Add(star);
        var starRect = star.Rect;
        var target = _starCounter.Rect;
        starRect.WorldPosition = source.Badge.WorldMiddle;
        new Sequence(star).Append(starRect.TweenScale(1.2f, 0.3f)).Append(starRect.TweenScale(0.4f, 0.4f))
            .Join(starRect.TweenWorldPosition(target.WorldMiddle, 0.4f).Ease(Ease.InOutSine)).Completed(star.Destroy)
            .Play();
    }

    private void AnimateStarNumberChange(int count, int index)
    {
        SoundManager.Instance?.PlaySound($"Starpluck_{Math.Min(index + 1, MaxSounds)}");
        _stars.Text = $"{count}";
    }

    /// <summary>Fills the bar once for each level gained, and then up to the progress of the new level.</summary>
    private void AnimateProgressBar(float finalProgress, int startLevel, int gainedLevels)
    {
        var filling = _barAnimation = new(_bar);
        var step = gainedLevels > 0 ? Math.Min(MaxSingleTime, MaxFillOverallTime / gainedLevels) : 0;
        for (var i = 1; i <= gainedLevels; i++)
        {
            var level = startLevel + i;
            filling.Append(FillTo(1, step)).Call(() => SetProgressBar(0)).Append(_level.Rect.TweenScale(1.1f, step))
                .Call(() => _level.Text = $"Ukelevel {level}").Append(_level.Rect.TweenScale(1, step));
        }

        filling.Append(FillTo(finalProgress, 0.5f))
            .Completed(() => BubblesTweenEffect.ShowAt(_barEnd, "accent1", 0.6f)).Play();
    }

    private Tween FillTo(float progress, float seconds) =>
        _stars.TweenFloat(() => _ring.Amount, SetProgressBar, progress, seconds);

    private void SetProgressBar(float progress)
    {
        _ring.Amount = progress;
        _bar.Progress = 100 * progress;
        _barEnd.Rect.Anchor = new(progress, 0.5f);
    }
}
