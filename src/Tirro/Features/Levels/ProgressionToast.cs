using System.Globalization;
using Orvo.UI;
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learning;

/// <summary>A banner at the top that shows the experience an activity has earned. Gains in the meantime follow on the
/// same banner. A press dismisses it, and also reaches the page below.</summary>
internal sealed class ProgressionToast : Behaviour
{
    private const int Layer = 20;
    private const float Height = 92;
    private const float Margin = 10;
    private const float MaxWidth = 420;
    private const float Radius = 20;
    private const float Hidden = Height + 40;

    /// <summary>The pause before the bar grows, in seconds.</summary>
    private const float DelayBeforeFill = 0.45f;

    /// <summary>How long a new level stays, in seconds.</summary>
    private const float LevelUpReadingTime = 2;

    private const string Milestone = "level";

    private readonly Queue<ProgressionUpdate> _waiting = [];
    private readonly RectNode _rect = Anchored.Top(Height, -Hidden, 12);
    private readonly Group _content = new();
    private readonly SceneObject _banner;
    private ToastContent? _shown;
    private float _restingY = -Margin;
    private Routine? _show;

    private bool _showToasts = true;

    /// <summary>Closes the milestone popup that is open.</summary>
    private Dismissible? _fullScreenToast;

    /// <summary>The height of the page's title bar. The banner stands below it, so that the back button stays
    /// free.</summary>
    private float TitleBarHeight => _banner.Parent is { } room ? PageHeader.HeightIn(room.Rect) : 0;

    private ProgressionToast() => _banner = new("Earned", active: false)
    {
        _rect, new RoundedImage { Radius = Radius, Shadow = Theme.Elevation("3") },
        new Group { IsHitTestVisible = false },
        new SceneObject("Content") { RectNode.Fill(), new Mask { Radius = Radius }, _content },
    };

    /// <summary>Whether the next gain fades in on the banner. Otherwise it slides in from the side.</summary>
    public bool UseCrossfadeAnimation { get; set; } = true;

    public static SceneObject Build()
    {
        ProgressionToast toast = new();
        var room = RectNode.Fill();
        RectNode wide = new() { AnchorMin = new(0.5f, 0), AnchorMax = new(0.5f, 1), SizeDelta = new(MaxWidth, 0) };
        return new("Progress toast")
        {
            new Canvas { Order = Layer }, toast,
            new SceneObject("Room") { room, Responsive.Layouts(room, wide), toast._banner },
        };
    }

    public void ShowToast(ProgressionUpdate update)
    {
        if (!_showToasts)
            return;
        _waiting.Enqueue(update);
        if (_show is not { IsRunning: true })
            _show = StartRoutine(Show());
    }

    /// <summary>Hides the banner until <see cref="SetVisible"/>. Gains in the meantime aren't shown later.</summary>
    public void SetHidden()
    {
        _showToasts = false;
        DismissCurrentToast();
    }

    public void SetVisible() => _showToasts = true;

    /// <summary>Shows a milestone level in a popup at the next break.</summary>
    public void SetFullScreenToast(ProgressionCategory category, int level, string subtitle)
    {
        if (ProgressionManager.Instance is not { } levels || levels.GetUIConfig(category) is not { } look)
            return;
        NoticeQueue.Popup(PendingCelebrations.Add(Milestone, $"{category} {level}", () =>
        {
            _fullScreenToast = new();
            return PopupFrame.Build(
                "Milestone", PopupFrame.Medal(look.Icon, look.GradientStyleId),
                PopupFrame.TitleAndText($"{look.Name} level {level}!", subtitle),
                LevelOverview.Build(levels, category),
                PopupFrame.AnswerButtons(["Nice"], _ => CloseFullScreenToast())).With(_fullScreenToast);
        }));
    }

    public void CloseFullScreenToast() => _fullScreenToast?.Dismiss("ok");

    /// <summary>Sets the banner's distance from the top.</summary>
    public void SetToastYPosition(float y) => _restingY = y;

    /// <summary>Hides the banner, and drops the gains that wait.</summary>
    public void DismissCurrentToast()
    {
        if (_show is not { IsRunning: true })
            return;
        _waiting.Clear();
        _show?.Stop();
        Leave(0.3f);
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

    /// <summary>Shows milestones that the last run of the program ended before.</summary>
    private async Task ShowPendingCelebrations(ProgressionManager levels)
    {
        if (TirroLogic.Instance is { } logic)
            await logic.AppReadyPromise;
        await levels.ProgressionReadyPromise;
        foreach (var milestone in PendingCelebrations.RemoveAll(Milestone))
        {
            if (milestone.Split(' ') is [var name, var level] && Enum.TryParse(name, out ProgressionCategory category))
                Celebrate(category, int.Parse(level, CultureInfo.InvariantCulture));
        }
    }

    private void OnPressed(Vector2 place)
    {
        if (_rect.Contains(place))
            DismissCurrentToast();
    }

    private IEnumerator<Wait> Show()
    {
        yield return Wait.Until(static () => !NoticeQueue.IsPlaying);
        for (var isFirst = true; _waiting.TryDequeue(out var update); isFirst = false)
        {
            if (isFirst)
            {
                yield return Enter(update);
            }
            else if (UseCrossfadeAnimation)
            {
                yield return Fade(0);
                SetupToastValues(update);
                yield return Fade(1);
            }
            else
            {
                yield return Slide(update);
            }

            yield return Wait.Seconds(DelayBeforeFill);
            _shown?.Grow(update);
            yield return Wait.Seconds(ToastContent.GrowTime);
            if (update.IsLevelUp)
            {
                yield return Wait.Seconds(ToastContent.StarTime);
                Celebrate(update.Category, update.After.Level);
            }

            yield return Wait.Seconds(update.IsLevelUp ? LevelUpReadingTime : 0.5f);
        }

        Leave(0.5f);
    }

    private RectNode SetupToastValues(ProgressionUpdate update)
    {
        _shown?.Object.Destroy();
        _shown = new(update);
        _content.Object.Add(_shown.Object);
        return _shown.Object.Rect;
    }

    /// <summary>Slides the banner in, and resets what an interrupted animation has left.</summary>
    private Wait Enter(ProgressionUpdate update)
    {
        SetupToastValues(update);
        Stage.Running.Tweens.Kill(_content);
        _content.Alpha = 1;
        _banner.Active = true;
        Stage.Running.Tweens.Kill(_rect);
        _rect.TweenPosition(new(0, _restingY - TitleBarHeight), 0.5f).Ease(Ease.OutCubic);
        return Wait.Seconds(0.5f);
    }

    private Wait Fade(float alpha)
    {
        _content.TweenAlpha(alpha, 0.3f);
        return Wait.Seconds(0.3f);
    }

    /// <summary>Slides the next gain in, and the last one out.</summary>
    private Wait Slide(ProgressionUpdate update)
    {
        var former = _shown?.Object;
        var width = _rect.Width;
        _shown = null;
        former?.Rect.TweenPosition(new(-width, 0), 0.4f).Ease(Ease.OutQuint).Completed(former.Destroy);
        var next = SetupToastValues(update);
        next.Position = new(width, 0);
        next.TweenPosition(default, 0.4f).Ease(Ease.OutQuint);
        return Wait.Seconds(0.4f);
    }

    private void Leave(float seconds)
    {
        Stage.Running.Tweens.Kill(_rect);
        _rect.TweenPosition(new(0, Hidden), seconds).Ease(Ease.InCubic).Completed(() => _banner.Active = false);
    }

    /// <summary>Shows a popup for a milestone level, unless the learner has switched that off.</summary>
    private void Celebrate(ProgressionCategory category, int level)
    {
        if (Progression.ProgressionData.Value.UseFullScreenToasts
            && ProgressionManager.Instance?.GetMilestoneLevelCopy(category, level) is { Length: > 0 } words)
        {
            SetFullScreenToast(category, level, words);
        }
    }
}
