using System.Globalization;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Levels;

/// <summary>A banner at the top that shows the XP that an activity has earned. Further gains follow on the same banner.
/// A press dismisses it, and also reaches the page below.</summary>
internal sealed class ProgressionToast : Behaviour
{
    /// <summary>The order of the canvas: above the pages, but below popups, which may celebrate the same
    /// activity.</summary>
    private const int CanvasOrder = 9;
    private const float Height = 92;
    private const float Margin = 10;
    private const float MaxWidth = 420;
    private const float Radius = 20;
    private const float HiddenY = Height + 40;

    /// <summary>The pause before the bar grows.</summary>
    private const float DelayBeforeFillSeconds = 0.45f;

    /// <summary>How long a new level stays visible.</summary>
    private const float LevelUpReadingSeconds = 2;

    /// <summary>The key under which milestones are stored in <see cref="PendingCelebrations"/>.</summary>
    private const string MilestoneKind = "level";

    /// <summary>The gains to show, with the one on the banner as the first until it was seen.</summary>
    private readonly List<ProgressionUpdate> _waitingGains = [];

    /// <summary>The new level whose milestone was shown last. If its banner was hidden before the learner could read
    /// it, only the banner is shown again.</summary>
    private ProgressionUpdate? _celebratedGain;
    private readonly RectNode _bannerRect = Anchored.Top(Height, -HiddenY, 12);
    private readonly Group _content = new();
    private readonly SceneObject _banner;
    private ToastContent? _currentContent;

    /// <summary>The y of the visible banner on a page without a title bar, from the top edge upwards.</summary>
    private float _restingY = -Margin;
    private Routine? _showRoutine;

    private bool _showToasts = true;

    /// <summary>Closes the milestone popup that is open.</summary>
    private Dismissible? _fullScreenToast;

    /// <summary>The y to which the banner last moved; null while it is hidden.</summary>
    private float? _shownY;

    /// <summary>The y of the visible banner in the last frame.</summary>
    private float _latestY;

    /// <summary>The y of the visible banner. It is below the page's header, so that the back button can be
    /// reached.</summary>
    private float VisibleY => _restingY - (_banner.Parent is { } area ? PageHeader.GetHeight(area.Rect) : 0);

    private ProgressionToast() => _banner = new("Earned", active: false)
    {
        _bannerRect, new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("3") },
        new Group { IsHitTestVisible = false },
        new SceneObject("Content") { RectNode.Fill(), new Mask { Radius = Radius }, _content },
    };

    /// <summary>Whether the next gain fades in on the banner, instead of sliding in from the side.</summary>
    public bool UseCrossfadeAnimation { get; set; } = true;

    public static SceneObject Build()
    {
        ProgressionToast toast = new();
        var area = RectNode.Fill();
        RectNode wide = new() { AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1), SizeDelta = new(MaxWidth, 0) };
        return new("Progress toast")
        {
            new Canvas { Order = CanvasOrder }, toast,
            new SceneObject("Area") { area, Responsive.Layouts(area, wide), toast._banner },
        };
    }

    public void ShowToast(ProgressionUpdate update)
    {
        if (!_showToasts && !update.IsLevelUp)
            return;
        _waitingGains.Add(update);
        StartShowing();
    }

    /// <summary>Hides the banner until <see cref="SetVisible"/>. Of the gains before and meanwhile, only new levels are
    /// shown later.</summary>
    public void SetHidden()
    {
        _showToasts = false;
        _waitingGains.RemoveAll(static gain => !gain.IsLevelUp);
        StopShowing();
    }

    public void SetVisible()
    {
        _showToasts = true;
        StartShowing();
    }

    /// <summary>Shows a milestone level in a popup, as soon as no activity would be interrupted.</summary>
    public void SetFullScreenToast(ProgressionCategory category, int level, string subtitle)
    {
        if (ProgressionManager.Instance is not { } levels || levels.GetUIConfig(category) is not { } config)
            return;
        NoticeQueue.ShowPopup(PendingCelebrations.Add(MilestoneKind, $"{category} {level}", () =>
        {
            _fullScreenToast = new();
            return PopupFrame.Build(
                "Milestone", PopupFrame.Medal(config.Icon, config.GradientStyleId),
                PopupFrame.TitleAndText($"{config.Name} level {level}!", subtitle),
                LevelOverview.Build(levels, category),
                PopupFrame.AnswerButtons(["Nice"], _ => CloseFullScreenToast())).With(_fullScreenToast);
        }));
    }

    public void CloseFullScreenToast() => _fullScreenToast?.Dismiss("ok");

    /// <summary>Sets the y of the visible banner. It is negative, because y points up from the top edge.</summary>
    public void SetToastYPosition(float y) => _restingY = y;

    /// <summary>Hides the banner, and drops the gains that wait.</summary>
    public void DismissCurrentToast()
    {
        _waitingGains.Clear();
        StopShowing();
    }

    protected override void StartStep()
    {
        // As a persistent object it isn't part of a page, and is drawn above all of them.
        Object.MakePersistent();
        if (ProgressionManager.Instance is not { } levels)
            return;
        levels.OnProgressionUpdated.AddListener(ShowToast);
        levels.OnToastsHidden.AddListener(SetHidden);
        levels.OnToastsVisible.AddListener(SetVisible);
        NoticeQueue.Cleared.AddListener(DismissCurrentToast);
        ShowPendingCelebrations(levels).LogErrors();
    }

    protected override void EnableStep() => Stage.Running.Pointers.Pressing.AddListener(OnPressed);

    protected override void DisableStep() => Stage.Running.Pointers.Pressing.RemoveListener(OnPressed);

    /// <summary>Shows milestones that weren't shown before the program ended.</summary>
    private async Task ShowPendingCelebrations(ProgressionManager levels)
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        await levels.ProgressionReadyPromise;
        foreach (var milestone in PendingCelebrations.RemoveAll(MilestoneKind))
        {
            if (milestone.Split(' ') is [var name, var level] && Enum.TryParse(name, out ProgressionCategory category))
                ShowMilestone(category, int.Parse(level, CultureInfo.InvariantCulture));
        }
    }

    /// <summary>Follows the header when another page or the end of a song is shown, as soon as that stands still. When
    /// the learner begins to play, the banner waits for the end of that.</summary>
    protected override void LateStep()
    {
        if (_shownY is not { } shownY)
            return;
        if (NoticeQueue.IsPlaying)
        {
            StopShowing();
            StartShowing();
            return;
        }

        var y = VisibleY;
        if (y != shownY && y == _latestY)
            MoveTo(y);
        _latestY = y;
    }

    /// <summary>Dismisses the banner. New levels that wait behind it are still shown.</summary>
    private void OnPressed(Vector2 position)
    {
        if (_shownY is null || _waitingGains.Count == 0 || !_bannerRect.Contains(position))
            return;
        // The first one is on the banner.
        var shown = _waitingGains[0];
        _waitingGains.RemoveAt(0);
        Celebrate(shown);
        _waitingGains.RemoveAll(static gain => !gain.IsLevelUp);
        StopShowing();
        StartShowing();
    }

    private void StartShowing()
    {
        if (_showToasts && _waitingGains.Count > 0 && _showRoutine is not { IsRunning: true })
            _showRoutine = StartRoutine(ShowWaiting());
    }

    private void StopShowing()
    {
        if (_showRoutine is not { IsRunning: true })
            return;
        _showRoutine.Stop();
        SlideOut(0.3f);
    }

    /// <summary>Whether the learner can look at the banner now: they don't play, and no popup lies above it.</summary>
    private static bool CanBeSeen() => !NoticeQueue.IsPlaying && PopupManager.Instance?.AnswerablePopup is null;

    /// <summary>Shows the waiting gains one after the other, as soon as no activity would be interrupted.</summary>
    private IEnumerator<Wait> ShowWaiting()
    {
        yield return Wait.Until(CanBeSeen);
        for (var isFirst = true; _waitingGains is [var update, ..]; isFirst = false)
        {
            if (isFirst)
            {
                yield return SlideIn(update);
            }
            else if (UseCrossfadeAnimation)
            {
                yield return Fade(0);
                SetupToastValues(update);
                yield return Fade(1);
            }
            else
            {
                yield return SlideToNext(update);
            }

            yield return Wait.Seconds(DelayBeforeFillSeconds);
            _currentContent?.AnimateGain(update);
            yield return Wait.Seconds(ToastContent.GrowSeconds);
            if (update.IsLevelUp)
            {
                yield return Wait.Seconds(ToastContent.StarSeconds);
                Celebrate(update);
            }

            // A popup may have opened meanwhile.
            yield return Wait.Until(static () => PopupManager.Instance?.AnswerablePopup is null);
            yield return Wait.Seconds(update.IsLevelUp ? LevelUpReadingSeconds : 0.5f);
            _waitingGains.RemoveAt(0);
        }

        SlideOut(0.5f);
    }

    /// <summary>Shows the milestone of a new level, once for each.</summary>
    private void Celebrate(ProgressionUpdate gain)
    {
        if (!gain.IsLevelUp || ReferenceEquals(gain, _celebratedGain))
            return;
        _celebratedGain = gain;
        ShowMilestone(gain.Category, gain.After.Level);
    }

    private RectNode SetupToastValues(ProgressionUpdate update)
    {
        _currentContent?.Object.Destroy();
        _currentContent = new(update);
        _content.Object.Add(_currentContent.Object);
        return _currentContent.Object.Rect;
    }

    /// <summary>Slides the banner in. Whatever an interrupted animation has changed is reset.</summary>
    private Wait SlideIn(ProgressionUpdate update)
    {
        SetupToastValues(update);
        Stage.Running.Tweens.Kill(_content);
        _content.Alpha = 1;
        _banner.Active = true;
        MoveTo(_latestY = VisibleY);
        return Wait.Seconds(0.5f);
    }

    private void MoveTo(float y)
    {
        _shownY = y;
        Stage.Running.Tweens.Kill(_bannerRect);
        _bannerRect.TweenPosition(new(0, y), 0.5f).Ease(Ease.OutCubic);
    }

    private Wait Fade(float alpha)
    {
        _content.TweenAlpha(alpha, 0.3f);
        return Wait.Seconds(0.3f);
    }

    /// <summary>Slides the next gain in, and the last one out.</summary>
    private Wait SlideToNext(ProgressionUpdate update)
    {
        var oldContent = _currentContent?.Object;
        var width = _bannerRect.Width;
        _currentContent = null;
        oldContent?.Rect.TweenPosition(new(-width, 0), 0.4f).Ease(Ease.OutQuint).Completed(oldContent.Destroy);
        var next = SetupToastValues(update);
        next.Position = new(width, 0);
        next.TweenPosition(default, 0.4f).Ease(Ease.OutQuint);
        return Wait.Seconds(0.4f);
    }

    private void SlideOut(float seconds)
    {
        _shownY = null;
        Stage.Running.Tweens.Kill(_bannerRect);
        _bannerRect.TweenPosition(new(0, HiddenY), seconds).Ease(Ease.InCubic).Completed(() => _banner.Active = false);
    }

    /// <summary>Shows a popup for a milestone level, unless the learner has switched that off.</summary>
    private void ShowMilestone(ProgressionCategory category, int level)
    {
        if (Progression.ProgressionData.Value.UseFullScreenToasts
            && ProgressionManager.Instance?.GetMilestoneLevelCopy(category, level) is { Length: > 0 } text)
        {
            SetFullScreenToast(category, level, text);
        }
    }
}
