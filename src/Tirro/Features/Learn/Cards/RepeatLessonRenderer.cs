/*
 * Offers a completed lesson again as a small card. Render finds the lesson by its name among the
 * activities, takes picture, title and subtitle from it, and stores the link that a click opens.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Learn;

/// <param name="DataLink">The lesson's name among the activities.</param>
[GenerateJson("lesson_again")]
internal sealed partial record RepeatLessonItem(string DataLink = "") : CardItem;

/// <summary>A card for repeating a completed lesson. Its link doesn't contain the lesson's position on the
/// path.</summary>
public sealed class RepeatLessonRenderer : ContentItemRenderer
{
    public const float Width = 148;
    public const float Height = 136;

    private string _link = "";

    private RepeatLessonRenderer() { }

    public static SceneObject Build()
    {
        RepeatLessonRenderer card = new();
        // The link is read at the click, not here, since Render sets it only after the card is
        // built.
        return CardBackground.Build("Lesson again", Anchored.TopLeft(0, 0, Width, Height), Cards.Radius, card,
            () => RouterSingleton.PushUrl(card._link));
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // An unknown name still gives a card, with the picture that LessonStyle uses for kinds it
        // doesn't list.
        var lesson = ActivityDataManager.Instance?.GetNodeWithKey(new RepeatLessonItem(json).DataLink)
            ?? JsonNode.Missing;
        _link = lesson["link"].AsText;
        var (icon, background, colour) = LessonStyle.ForKind(lesson["card_type"].AsText, _link);
        // The parts are stacked within the height of 136: picture to 62, title from 70 to 110,
        // subtitle to 128.
        Body.ReplaceChildren(
            PathCardPicture.Build(Anchored.TopLeft(10, 10, 52, 52), icon, background, colour, "white/default"),
            Parts.Text(lesson["title"].AsText, "Title 3", Anchored.TopLeft(10, 70, Width - 20, 40), "text-primary"),
            Parts.Line(lesson["subtitle"].AsText, "Caption 2", Anchored.TopLeft(10, 110, Width - 20, 18)));
    }
}
