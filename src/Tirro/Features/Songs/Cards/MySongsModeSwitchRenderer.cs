/*
 * Binds a two-part toggle to the MySongsMode of the page: a choice is swapped into the observable,
 * and the observable's changes set the selected segment. The toggle exists from construction, but
 * the two are linked only by the first Render whose context is an IMySongsModeContext.
 */
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("my_songs_switch")]
internal sealed partial record MySongsSwitchItem() : CardItem;

/// <summary>Switches between the learner's favourites and the recently played songs.</summary>
public sealed class MySongsModeSwitchRenderer : ContentItemRenderer
{
    public const float Height = 88;

    private readonly SceneObject _choice;
    private IMutableObservable<MySongsMode>? _mode;

    /// <summary>
    /// The index of a segment is cast to MySongsMode and back, so the labels must keep the order of
    /// the enum's values. Until Render has set _mode, a choice changes nothing.
    /// </summary>
    private MySongsModeSwitchRenderer() => _choice = Segments.Build(
        ["Favourites", "Recently played"], 0, choice => _mode?.Swap(_ => (MySongsMode)choice),
        Anchored.Bottom(Segments.Height)).With(Responsive.Layouts(
            Anchored.Bottom(Segments.Height), Anchored.Bottom(Segments.Height), WideRect));

    private static RectNode WideRect => new()
    {
        Anchor = Vector2.Zero, Pivot = Vector2.Zero, SizeDelta = new(ReadingWidth.FormWidth, Segments.Height),
    };

    public static SceneObject Build()
    {
        MySongsModeSwitchRenderer card = new();
        return new("My songs")
        {
            Anchored.Top(Height), new Group(), card,
            Parts.Text("My songs", "Heading 3", Anchored.Top(34), vertical: VerticalAlignment.Middle), card._choice,
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // A second subscription would be added by each further render, so the first page is kept.
        if (_mode is not null || context is not IMySongsModeContext page)
            return;
        _mode = page.MySongsMode;
        SubscribeUntilDestroy(_mode, mode => _choice.GetOrAdd<MultiToggle>().SelectedIndex = (int)mode);
    }
}
