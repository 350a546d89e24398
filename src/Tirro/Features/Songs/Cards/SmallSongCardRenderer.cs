using Tirro.UI;

namespace Tirro.Browser;

/// <summary>A song in a row that goes to the right.</summary>
public sealed class SmallSongCardRenderer : ContentItemRenderer
{
    public const float Width = 148;

    private const int MostTags = 3;

    private readonly SceneObject _body = new("Body") { RectNode.Fill() };
    private string _link = "";

    private SmallSongCardRenderer() { }

    public static SceneObject Build()
    {
        SmallSongCardRenderer card = new();
        return CardGround.Build(
            "Small song card", Place.At(0, 0, Width, 160), Cards.Radius, card,
            () => RouterSingleton.PushUrl(card._link), card._body);
    }

    public override void Render(JsonNode item, IContentRenderingContext context)
    {
        _link = item["link"].AsText.TrimStart('/');
        string[] chords = [.. item["chords"].Members.Select(static chord => chord.Key)];
        _body.Refill(
            SongAvatar3.Build(Place.At(10, 10, 128, 66), item["genre"].AsText, chords),
            Parts.Line(item["title"].AsText, "Title 2", Place.At(10, 84, 128, 22)),
            Parts.Line(item["subtitle"].AsText, "Caption 2", Place.At(10, 106, 128, 22)),
            ChordTagRenderer.Render(Place.At(10, 130, 128, 20), chords, MostTags));
    }
}
