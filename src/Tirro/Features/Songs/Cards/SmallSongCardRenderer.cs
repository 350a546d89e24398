using Tirro.UI;

namespace Tirro.Browser;

/// <summary>A song in a row that goes to the right.</summary>
public sealed class SmallSongCardRenderer : ContentItemRenderer
{
    public const float Width = 148;

    /// <summary>In the larger one of two sizes.</summary>
    public const float LargeWidth = 184;

    private const int MostTags = 3;
    private const float Words = 84;

    /// <summary>For a long title, which takes two smaller lines.</summary>
    private const float TitleHeight = 36, SmallestTitle = 12;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };
    private string _link = "";

    private SmallSongCardRenderer() { }

    public static SceneObject Build() => Build(Width);

    public static SceneObject BuildLarge() => Build(LargeWidth);

    private static SceneObject Build(float width)
    {
        SmallSongCardRenderer card = new();
        return CardGround.Build(
            "Small song card", Place.At(0, 0, width, 160), Cards.Radius, card,
            () => RouterSingleton.PushUrl(card._link), card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _link = item["link"].AsText.TrimStart('/');
        string[] chords = [.. item["chords"].Members.Select(static chord => chord.Key)];
        var (width, top) = (Rect.Width - 20, Rect.Height - Words);
        _body.Refill(
            SongAvatar3.Build(Place.At(10, 10, width, top - 18), item["genre"].AsText, chords),
            Title(item["title"].AsText, Place.At(10, top - 3, width, TitleHeight)),
            Parts.Line(item["subtitle"].AsText, "Caption 2", Place.At(10, top + 32, width, 20)),
            ChordTagRenderer.Render(Place.At(10, top + 54, width, 20), chords, MostTags));
    }

    private static SceneObject Title(string title, RectNode place)
    {
        var label = Parts.Label(title, "Title 2", vertical: VerticalAlignment.Middle);
        (label.Shows, label.SmallestSize, label.WithTags) = (TextOverflow.Ellipsis, SmallestTitle, false);
        return new(title) { place, label };
    }
}
