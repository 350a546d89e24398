using Tirro.UI;

namespace Tirro.Browser;

/// <summary>A song in a row that goes to the right.</summary>
public sealed class SmallSongCardRenderer : ContentItemRenderer
{
    public const float Width = 148;

    /// <summary>In the larger one of two sizes.</summary>
    public const float LargeWidth = 184;

    private const int MaxTags = 3;
    private const float TextHeight = 87;

    /// <summary>A title that would get smaller than this takes two lines.</summary>
    private const float MinTitleSize = 13;

    private const float TitleHeight = 22;
    private const float LongTitleHeight = 36;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };
    private string _link = "";

    private SmallSongCardRenderer() { }

    public static SceneObject Build() => Build(Width);

    public static SceneObject BuildLarge() => Build(LargeWidth);

    private static SceneObject Build(float width)
    {
        SmallSongCardRenderer card = new();
        return CardBackground.Build(
            "Small song card", Anchored.At(0, 0, width, 160), Cards.Radius, card,
            () => RouterSingleton.PushUrl(card._link), card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _link = item["link"].AsText.TrimStart('/');
        string[] chords = [.. item["chords"].Members.Select(static chord => chord.Key)];
        var (width, top) = (Rect.Width - 20, Rect.Height - TextHeight);
        var title = Parts.Label(item["title"].AsText, "Title 2", vertical: VerticalAlignment.Middle);
        title.WithTags = false;
        var isLong = title.PreferredWidth * MinTitleSize / title.Size > width;
        title.OverflowMode = TextOverflow.Ellipsis;
        title.MinSize = MinTitleSize - 1;
        title.Wrap = isLong;
        var (above, height) = isLong ? (2, LongTitleHeight) : (9, TitleHeight);
        _body.Refill(
            SongAvatar3.Build(Anchored.At(10, 10, width, top - 10), item["genre"].AsText, chords),
            new SceneObject(title.Text) { Anchored.At(10, top + above, width, height), title },
            Parts.Line(item["subtitle"].AsText, "Caption 2", Anchored.At(10, top + above + height, width, 16)),
            ChordTagRenderer.Render(Anchored.At(10, top + 57, width, 20), chords, MaxTags));
    }
}
