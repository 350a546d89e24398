using Orvo.UI.Visual;

namespace Tirro.UI;

/// <summary>The white card that a popup lies on, as high as its content.</summary>
internal static class PopupFrame
{
    public const float Margin = 24;

    private const float Width = 360;
    private const float PictureSize = 128;

    /// <summary>How far a picture rises above the card.</summary>
    private const float PictureOverhang = 56;

    /// <summary>For popups that bring only their content.</summary>
    public static SceneObject Build() => Build("Frame", Medal("ukulele")).With(new ContentFrame());

    /// <summary>With a round picture at the upper edge, if there is one.</summary>
    public static SceneObject Build(string name, SceneObject? picture, params IEnumerable<SceneObject> content)
    {
        SceneObject popup = new(name, active: false)
        {
            Anchored.Middle(Width, 0), new Group(), new RoundedImage { Radius = 28, Shadow = Theme.Elevation("3") },
            new VerticalGroup
            {
                Padding = new(Margin, picture is null ? 32 : PictureSize - PictureOverhang + 12, Margin, 12), Spacing = 20,
                ForceExpand = (true, false),
            },
            new SizeToContent { Vertical = Fit.Preferred },
        };
        if (picture is not null)
            popup.Add(picture);
        return Animated(popup.With(content));
    }

    /// <summary>What it is about, in the rings of the house.</summary>
    public static SceneObject Medal(string icon, string gradient = "streak gradient") =>
        Round(Pictures.Medal(Anchored.Middle(PictureSize, PictureSize), icon, gradient));

    /// <summary>A round picture of 128, framed in the card's white.</summary>
    public static SceneObject Round(SceneObject picture) => new("Picture")
    {
        new RectNode
        {
            Anchor = new(0.5f, 1), Position = new(0, PictureOverhang - PictureSize / 2), SizeDelta = new(PictureSize + 16),
        },
        new LayoutElement { Ignored = true }, new RoundedImage { Radius = CornerRadius.Capsule }, picture,
    };

    /// <summary>A title and a few words about it. Names that somebody has typed may stand in them.</summary>
    public static SceneObject TitleAndText(string title, string body)
    {
        var words = Parts.Label(body, "Body 1", align: HorizontalAlignment.Center);
        var heading = Parts.Label(title, "Heading 1", align: HorizontalAlignment.Center);
        heading.WithTags = words.WithTags = false;
        return new("Words")
        {
            new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
            new SceneObject("Title") { heading }, new SceneObject("Body") { words },
        };
    }

    /// <summary>What can be answered. The first is the one to take.</summary>
    public static SceneObject AnswerButtons(
        IReadOnlyList<string> titles, Action<int> chosen, string? quietIcon = null) => new SceneObject("Answers")
    {
        // What is only words has room of its own around them.
        new VerticalGroup
        {
            Spacing = 6, Padding = new(0, 4, 0, titles.Count == 1 ? 12 : 0), ForceExpand = (true, false),
        },
    }.With(titles.Select((title, i) => i == 0
        ? Buttons.Primary(title, () => chosen(i))
        : Buttons.Tertiary(title, () => chosen(i), Anchored.Middle(312, Buttons.CardHeight), quietIcon)));

    /// <summary>Grows out of the middle, and goes the same way.</summary>
    private static SceneObject Animated(SceneObject popup)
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
