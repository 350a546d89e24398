/*
 * Keeps a message row and two buttons in one layout that sits at the bottom, or at the right edge
 * on a phone in landscape. The page sets texts and states through the properties, and Message also
 * animates the background and the padding to make room for its row. BuildBody wraps the page's
 * content and leaves free the width that the bar takes when it is beside the page. In that layout,
 * AreaAbove offers the rest of the bar's column to the answers.
 */
using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>The bar below a question or an explanation, or beside it on a low screen. It shows whether the answer was
/// right, and the button to continue.</summary>
internal sealed class SessionBar
{
    /// <summary>
    /// The bar's own rectangle at the bottom keeps this height with or without a message, and the
    /// background inside it is what grows and shrinks. Other layouts can therefore leave a fixed
    /// space.
    /// </summary>
    public const float Height = 140;

    /// <summary>The height without a message.</summary>
    private const float MinHeight = 112;

    /// <summary>The padding below the buttons without a message.</summary>
    private const float BottomPadding = 36;
    /// <summary>
    /// The padding shrinks by 12 while the background grows by 28. That gives 40 more: 14 for the
    /// spacing and 26 for the message.
    /// </summary>
    private const float BottomPaddingWithMessage = 24;

    private const float Radius = 28;
    private const float WidthBesidePage = 320;
    private const float MoveSeconds = 0.2f;

    private readonly TextLabel _message = Parts.Label("", "Body 2", "text-primary", vertical: VerticalAlignment.Middle);
    private readonly SceneObject _replayButton;
    private readonly SceneObject _nextButton;
    private readonly SceneObject _messageRow;
    private readonly TextLabel _nextText;
    private readonly RectNode _backgroundRect = Anchored.Bottom(MinHeight);
    private readonly ReadingWidth _width = new() { Top = 12, Bottom = BottomPadding };

    public SessionBar(Action next, Action replay)
    {
        _nextButton = Buttons.Primary("Next exercise", next, Anchored.Middle(160, Buttons.Height));
        // Both buttons get the same flexible width, so they share the row, and this one can fill
        // it while the other is hidden.
        _nextButton.Get<LayoutElement>()?.Flexible = new(1, -1);
        _nextButton.Get<Button>()?.CountsDoubleClickOnce = true;
        _replayButton = Buttons.Secondary("Hear again", replay, Anchored.Middle(160, Buttons.Height), "replay")
            .With(new Shortcut { Key = Key.Space });
        _replayButton.Get<LayoutElement>()?.Flexible = new(1, -1);
        _nextText = _nextButton.GetBelow<TextLabel>()!;
        // Starts inactive to match the empty text, MinHeight and BottomPadding, since setting an
        // empty message first returns early and adjusts nothing.
        _messageRow = new("Comment", active: false)
        {
            new HorizontalGroup { Spacing = 12, Alignment = new(0, 0.5f) },
            Parts.Icon("info", Anchored.Middle(22, 22), "blue/400").With(new LayoutElement { Preferred = new(22) }),
            new SceneObject("Words") { new LayoutElement { Flexible = new(1, -1) }, _message },
        };
        var rect = Anchored.Bottom(Height);
        // Both anchors are at the right edge, so the bar extends 320 to the left from there and is
        // as high as its parent.
        RectNode beside = new()
        {
            AnchorMin = new(1, 0), AnchorMax = Vector2.One, Pivot = new(1, 0.5f), SizeDelta = new(WidthBesidePage, 0),
        };
        Object = new("Session bar")
        {
            rect, Responsive.Layouts(rect, beside, Anchored.Bottom(Height)),
            new VerticalGroup { Spacing = 14, ForceExpand = (true, false), Alignment = new(0.5f, 0) },
            _width,
            new SceneObject("Background")
            {
                _backgroundRect, new LayoutElement { Ignored = true }, new DisableOnLandscape { ExceptOnTablet = true },
                new RoundedImage { Radius = new(Radius, Radius, 0, 0), Shadow = Theme.Elevation("bar") },
            },
            AreaAbove, _messageRow,
            new SceneObject("Buttons")
            {
                new PageFooter(),
                new LayoutElement { Preferred = new(-1, Buttons.Height) }, new HorizontalGroup { Spacing = 10 },
                _replayButton, _nextButton,
            },
        };
    }

    public SceneObject Object { get; }

    /// <summary>An area for answers above the bar's buttons. It is used when the bar is beside the page.</summary>
    public SceneObject AreaAbove { get; } = new("Above")
    {
        Anchored.Inside(PageFrame.Margin, 16, PageFrame.Margin, Height), new LayoutElement { Ignored = true },
        new VerticalGroup { ForceExpand = (true, false) },
    };

    /// <summary>Creates the page's body, which leaves space for a bar beside it.</summary>
    public static SceneObject BuildBody(params SceneObject[] content)
    {
        var rect = RectNode.Fill();
        return new SceneObject("Body")
        {
            rect, Responsive.Layouts(rect, Anchored.Inside(0, 0, WidthBesidePage, 0), RectNode.Fill()),
        }.With(content);
    }

    public string NextText { set => _nextText.Text = value; }

    public bool CanGoOn
    {
        get => !_nextButton.GetOrAdd<SimpleButton>().Disabled;
        set => _nextButton.GetOrAdd<SimpleButton>().Disabled = !value;
    }

    /// <summary>Focuses the next button, for learners who answer with the keyboard.</summary>
    public void FocusNext()
    {
        // If nothing has the focus, the keyboard isn't in use, and the button isn't highlighted
        // unasked.
        if (Stage.Running.Keys.Focused is not null)
            Stage.Running.Keys.Focus(_nextButton.GetOrAdd<Button>());
    }

    public bool CanReplay { set => _replayButton.Active = value; }

    public string Message
    {
        set
        {
            // Setting the same message again doesn't restart the animations.
            if (value == _message.Text)
                return;
            _message.Text = value;
            _messageRow.Active = value.Length > 0;
            var (height, bottom) = _messageRow.Active ? (Height, BottomPaddingWithMessage) : (MinHeight, BottomPadding);
            _backgroundRect.TweenSizeDelta(new(0, height), MoveSeconds);
            // Takes as long as the background's change, so that the buttons move by 12 in step
            // with it.
            _width.TweenFloat(() => _width.Bottom, padding => _width.Bottom = padding, bottom, MoveSeconds);
        }
    }
}
