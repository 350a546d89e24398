using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>An item that is placed left or right of the middle.</summary>
internal abstract record PathItem : CardItem
{
    /// <summary>How far the card's left edge is from that of the page, in logical pixels.</summary>
    public float CardOffsetLeft { get; init; }

    /// <summary>How far the card's right edge is from that of the page, in logical pixels.</summary>
    public float CardOffsetRight { get; init; }
}

/// <summary>The base of the path's cards. They are placed left or right of the middle, get a medal once they are
/// completed, and pulse while they are the next one.</summary>
public abstract class PathCardRenderer : ContentItemRenderer
{
    /// <summary>How far the cards of modules and diplomas reach into the page's margins.</summary>
    private protected const float Overhang = 4;

    private const float PulseSeconds = 1;
    private const float PulseScale = 1.025f;

    private const float PulsePauseSeconds = 6;

    /// <summary>How often the next card pulses. After that it rests, so that nothing has to be drawn on an idle
    /// page.</summary>
    private const int PulseCount = 3;

    private const float HighlightFadeSeconds = 1;

    private const float LockOpeningSeconds = 0.6f;
    private const float LockSize = 32;

    private readonly RectNode _frameRect = RectNode.Fill();
    private readonly SceneObject _highlight;
    private readonly SceneObject _medal;
    private readonly SceneObject _dot = NewDot.Build(Anchored.TopRight(-5, -5, NewDot.Size, NewDot.Size));
    private readonly RoundedImage _background = new() { Radius = Cards.Radius, Shadow = Theme.Elevation("1") };
    private readonly LearnCardAnimator _animator = new();
    private Tween? _pulse;

    private protected PathCardRenderer(float medalSize)
    {
        _highlight = new("Next", active: false)
        {
            RectNode.Fill(-6), new Group(),
            new RoundedImage
            {
                Radius = Cards.Radius + 6, Border = 3, BorderColour = Theme.Colour("accent1"),
                Shadow = Theme.Elevation("2"),
            },
        };
        var medalRect = Anchored.TopRight(-4, -12, medalSize, medalSize);
        _medal = new SceneObject("Done", active: false)
        {
            medalRect, new RoundedImage { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("1") },
            new SceneObject("Gold")
            {
                RectNode.Fill(4), new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("accent1") },
            },
            Parts.Icon("medal", Anchored.Middle(medalSize / 2, medalSize / 2), "yellow/700"),
        };
    }

    private protected static IMutableObservable<ContentVisitData> Visits =>
        CoreModelLocator.CoreModel.ContentVisitDataCursor();

    private protected SceneObject Build(string name, float height) => new(name)
    {
        Anchored.Top(height), new Group(), this, _animator,
        new SceneObject("Frame")
        {
            _frameRect, _highlight, new SceneObject("Ground")
            {
                RectNode.Fill(), _background, new Button { Clicked = { Select } },
                new FocusRing { Radius = Cards.Radius },
                new HoverShade { Radius = Cards.Radius }, Body,
            },
            _medal, _dot,
        },
    };

    /// <summary>Called when the card is clicked.</summary>
    public abstract void Select();

    /// <summary>Moves the card sideways, unless cards stand in rows.</summary>
    /// <param name="item">The card's item, with the offsets of both edges.</param>
    /// <param name="context">The page, which tells whether cards stand in rows.</param>
    /// <param name="factor">The share of the usual offset; below 1 for cards that need more width.</param>
    /// <param name="overhang">How far the card extends into the page's margins.</param>
    private protected void ApplyOffset(
        PathItem item, IContentRenderingContext context, float factor = 1, float overhang = 0)
    {
        if (context is IPathLayout { HasColumns: true })
        {
            _frameRect.SetOffsets(Vector2.Zero, Vector2.Zero);
        }
        else
        {
            _frameRect.SetOffsets(
                new(factor * item.CardOffsetLeft - overhang, 0),
                new(overhang - factor * item.CardOffsetRight, 0));
        }
    }

    /// <summary>Records that the completion was animated, so that it isn't repeated.</summary>
    private protected static void MarkAnimationShown() =>
        Visits.Swap(static visits => visits.WithCollectionAnimated(false));

    private protected void SetContent(params IEnumerable<SceneObject> parts) => Body.ReplaceChildren(parts);

    /// <summary>Shows whether the card is completed, or the next one. If it was completed only now, its medal drops
    /// onto it.</summary>
    private protected void LearnAnimation(bool isDone, bool isNew, bool isNext)
    {
        _medal.Active = isDone;
        if (isDone && isNew)
            PlayCompleteAnim();
        if (isNext && _pulse is null)
            StartSelectedAnimation();
        else if (!isNext && _pulse is not null)
            StopSelectedAnimation();
    }

    /// <summary>Drops the new medal onto the card.</summary>
    private void PlayCompleteAnim()
    {
        _medal.Rect.Scale = new(2.2f);
        _medal.Rect.TweenScale(1, 0.6f).Ease(Ease.OutBack);
    }

    private void StartSelectedAnimation()
    {
        AnimateHighlight(true);
        _frameRect.Object.IsCachedLayer = true;
        _pulse = new Sequence(_frameRect)
            .Append(_frameRect.TweenScale(PulseScale, PulseSeconds).Ease(Ease.InOutSine))
            .Append(_frameRect.TweenScale(1, PulseSeconds).Ease(Ease.InOutSine))
            .Wait(PulsePauseSeconds).Repeat(PulseCount)
            .Completed(() => _frameRect.Object.IsCachedLayer = false);
    }

    private void StopSelectedAnimation()
    {
        _pulse?.Kill();
        _pulse = null;
        AnimateHighlight(false);
        _frameRect.Scale = Vector2.One;
        _frameRect.Object.IsCachedLayer = false;
    }

    /// <summary>Fades the highlight of the next card in or out.</summary>
    private void AnimateHighlight(bool isNext)
    {
        // On the white highlight, the shadow would be seen as a line.
        _background.Shadow = isNext ? null : Theme.Elevation("1");
        var group = _highlight.GetOrAdd<Group>();
        Stage.Running.Tweens.Kill(group);
        _highlight.Active = true;
        if (isNext)
            _animator.AnimateCanvas(group, 0, 1, HighlightFadeSeconds);
        else
            _animator.AnimateCanvas(group, 1, 0, HighlightFadeSeconds, onComplete: () => _highlight.Active = false);
    }

    /// <summary>Shows or hides the dot that marks new content.</summary>
    private protected void ShowDot(bool isNew) => _dot.Active = isNew;

    /// <summary>Animates a lock that opens, if the card was locked when it was shown last. Locked cards are remembered
    /// by their link, since the objects are built again.</summary>
    private protected void ShowSoftLockAnimation(string link, bool isLocked)
    {
        var lockedLinks = Stage.GetState<LockedLinks>();
        if (isLocked)
            lockedLinks.Add(link);
        else if (lockedLinks.Remove(link))
            OpenLock().LogErrors();
    }

    /// <summary>Animates the lock as soon as no popup covers it.</summary>
    private async Task OpenLock()
    {
        var padlock = Anchored.Middle(LockSize, LockSize);
        SceneObject cover = new("Opening lock")
        {
            RectNode.Fill(), new Group(),
            new RoundedImage
            {
                Radius = Cards.Radius, Colour = Theme.Colour("surface-sunken"), IsHitTestVisible = false,
            },
            Parts.Icon("lock", padlock, "grey/600"),
        };
        Body.Parent?.Add(cover);
        await PopupManager.WaitForPendingPopups;
        if (!cover.Exists)
            return;
        padlock.TweenScale(2, LockOpeningSeconds).Ease(Ease.InBack);
        cover.GetOrAdd<Group>().TweenAlpha(0, LockOpeningSeconds).Ease(Ease.InQuad).Completed(cover.Destroy);
    }

    /// <summary>The links of cards that were shown locked.</summary>
    private sealed class LockedLinks : HashSet<string>;
}
