using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>Builds the card of popups, as high as its content.</summary>
internal static class PopupFrame
{
    public const float Margin = 24;

    private const float Width = 360;
    private const float PictureSize = 128;

    /// <summary>How far the picture rises above the card.</summary>
    private const float PictureOverhang = 56;

    /// <summary>Builds the frame for popups that only provide their content.</summary>
    public static SceneObject Build() => Build("Frame", Medal("ukulele")).With(new ContentFrame());

    /// <summary>Builds a popup, with an optional round picture at the upper edge.</summary>
    public static SceneObject Build(string name, SceneObject? picture, params IEnumerable<SceneObject> content)
    {
        SceneObject popup = new(name, active: false)
        {
            Anchored.Middle(Width, 0), new Group(), new RoundedImage { Radius = 28, Shadow = Theme.Elevation("3") },
            new VerticalGroup
            {
                Padding = new(Margin, picture is null ? 32 : PictureSize - PictureOverhang + 12, Margin, 12),
                Spacing = 20, ForceExpand = (true, false),
            },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        if (picture is not null)
            popup.Add(picture);
        return WithAnimations(popup.With(content));
    }

    /// <summary>Builds the round picture of a popup from an icon.</summary>
    public static SceneObject Medal(string icon, string gradient = "streak gradient") =>
        WithWhiteBorder(Pictures.Medal(Anchored.Middle(PictureSize, PictureSize), icon, gradient));

    /// <summary>Adds a white border to a round picture with a size of 128.</summary>
    public static SceneObject WithWhiteBorder(SceneObject picture) => new("Picture")
    {
        new RectNode
        {
            Anchor = new(0.5f, 1), Position = new(0, PictureOverhang - PictureSize / 2),
            SizeDelta = new(PictureSize + 16),
        },
        new LayoutElement { Ignored = true }, new RoundedImage { Radius = CornerRadius.Capsule }, picture,
    };

    /// <summary>Builds a title and a text. Both are plain text, since they may contain the learner's input.</summary>
    public static SceneObject TitleAndText(string title, string body)
    {
        var text = Parts.Label(body, "Body 1", align: HorizontalAlignment.Center);
        var heading = Parts.Label(title, "Heading 1", align: HorizontalAlignment.Center);
        heading.WithTags = text.WithTags = false;
        return new("Words")
        {
            new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
            new SceneObject("Title") { heading }, new SceneObject("Body") { text },
        };
    }

    /// <summary>Builds the buttons. The first one is the primary one.</summary>
    public static SceneObject AnswerButtons(
        IReadOnlyList<string> titles, Action<int> onAnswer, string? secondaryIcon = null) => new SceneObject("Answers")
    {
        // Buttons without a background have their own space.
        new VerticalGroup
        {
            Spacing = 6, Padding = new(0, 4, 0, titles.Count == 1 ? 12 : 0), ForceExpand = (true, false),
        },
    }.With(titles.Select((title, i) => i == 0
        ? Buttons.Primary(title, () => onAnswer(i))
        : Buttons.Tertiary(title, () => onAnswer(i), Anchored.Middle(312, Buttons.CardHeight), secondaryIcon)));

    /// <summary>Adds the animations for opening and closing.</summary>
    private static SceneObject WithAnimations(SceneObject popup)
    {
        popup.Animate(
            new(PropertyType.ScaleBoth, 0.8f)
            {
                AppearDuration = 0.3f, AppearEase = Ease.OutBack, DisappearDuration = 0.15f,
            },
            new(PropertyType.Opacity) { AppearDuration = 0.15f, DisappearDuration = 0.15f });
        return popup;
    }
}
