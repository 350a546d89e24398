/*
 * Builds one page of an explanation from its list of elements. Show clears the previous page,
 * renders the elements in their order and adds a drawn picture if the page brings none. Sounds are
 * rendered while the page is built and played by the shared player on a press, whereas pictures
 * load in the background and may arrive after the page has gone.
 */
using Orvo.Remoting.Storage;
using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Shows a page of an explanation with its texts, pictures and sounds.</summary>
internal sealed class ExplainerView
{
    private const float BubbleHeight = 104;
    private const float ImageHeight = 160;
    private const float SignSize = 44;

    private readonly IAssetProvider _assets;
    private readonly PromptPlayer _player;

    public ExplainerView(IAssetProvider assets, PromptPlayer player)
    {
        _assets = assets;
        _player = player;
        // Starts hidden; the owner of this view switches it on and off.
        Object = new("Explanation", active: false) { new VerticalGroup { Spacing = 16, ForceExpand = (true, false) } };
    }

    public SceneObject Object { get; }

    public void Show(EarTrainingExplainer explainer, Colour colour)
    {
        // Copied first, because destroying a child changes the list that is being walked through.
        foreach (var old in Object.Children.ToArray())
            old.DestroyNow();
        // Elements that render to null, such as an unknown type or an empty row, are dropped here
        // and leave no gap.
        var parts = explainer.Elements.Select(RenderExplainerElement).OfType<SceneObject>().ToList();
        // Looks at the top level alone: an image inside a row doesn't prevent the drawn picture.
        if (explainer.Elements.All(static element => element.Type != EarTrainingExplainerElementType.Image))
        {
            // Goes below the first part, usually the title, or to the top if there are no parts.
            // The waves stand in when the chords give no path. The parts are counted before the
            // insertion, so two of them still make the picture count as alone.
            parts.Insert(
                Math.Min(1, parts.Count),
                ChordPathPicture.Build(colour, explainer) ?? WavePicture.Build(colour, isAlone: parts.Count < 3));
        }

        Object.With(parts);
    }

    /// <summary>
    /// Calls itself for the children of a row, so these can be of the same types as the elements of
    /// the page.
    /// </summary>
    private SceneObject? RenderExplainerElement(EarTrainingExplainerElement element) => element.Type switch
    {
        EarTrainingExplainerElementType.Header => new("Title")
        {
            Parts.Label(element.Text ?? "", "Heading 2", null, HorizontalAlignment.Center),
        },
        EarTrainingExplainerElementType.Text => new("Text")
        {
            Parts.Label(ChordWords.ToPrintedSigns(element.Text?.TrimEnd() ?? ""), "Body 1"),
        },
        EarTrainingExplainerElementType.Image => BuildPicture(element.ImageUrl ?? ""),
        EarTrainingExplainerElementType.MusicTrackPlayer or EarTrainingExplainerElementType.ChordBubble =>
            BuildBubble(element),
        EarTrainingExplainerElementType.HorizontalList when element.Children is { Count: > 0 } children =>
            new SceneObject("Row") { new HorizontalGroup { Spacing = 10, ForceExpand = (true, false) } }
                .With(children.Select(RenderExplainerElement).OfType<SceneObject>()),
        EarTrainingExplainerElementType.FlexVSpace => new("Space")
        {
            new LayoutElement { Preferred = new(-1, 4), Flexible = new(-1, 1) },
        },
        _ => null,
    };

    /// <summary>Returns the labels of the chords that are played, or a loudspeaker icon.</summary>
    private static IEnumerable<SceneObject> BuildChordLabels(string text)
    {
        // The signs need every piece to be a chord name: "C, F, G" gives three of them, but "C,
        // slowly" gives one loudspeaker for the whole text.
        var chords = text.Split(", ");
        IEnumerable<SceneObject> signs = chords.All(static chord => ChordWords.ChordIn(chord) == chord)
            ? chords.Select(static chord => ChordBalls.Build(Anchored.Middle(SignSize, SignSize), chord).Object)
            : [
                new("Loudspeaker")
                {
                    Anchored.Middle(SignSize, SignSize),
                    new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/400") },
                    Parts.Icon("volume", Anchored.Middle(22, 22), "white/default"),
                },
            ];
        return signs.Select(static sign => sign.With(new LayoutElement { Preferred = new(SignSize) }));
    }

    private SceneObject BuildPicture(string path)
    {
        Image image = new() { KeepsShape = true };
        // Not awaited: the picture is returned empty and fills in later. Its fixed height keeps
        // the texts below from jumping then, and a failed load ends up in the log.
        Load().LogErrors();
        return new("Picture") { new LayoutElement { Preferred = new(-1, ImageHeight) }, image };

        async Task Load()
        {
            var sprite = await _assets.Sprite(path);
            // The next call of Show may have destroyed the image during the load.
            if (image.Exists)
                image.Sprite = sprite;
        }
    }

    /// <summary>Creates a sound button. The sound is rendered now, so that it plays without a delay.</summary>
    private SceneObject BuildBubble(EarTrainingExplainerElement element)
    {
        var clip = element.GenerateMusicTrackAudioClip();
        // The clip's id tells apart two buttons with the same text but different sounds.
        var key = $"{element.Text}, {clip.Id}";
        return new(element.Text ?? "Play")
        {
            new LayoutElement { Preferred = new(0, BubbleHeight), Flexible = new(1, -1) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { () => _player.Play(key, () => clip) } },
            new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius },
            new SceneObject("Icon")
            {
                Anchored.Top(SignSize, 12), new HorizontalGroup { Spacing = 4, Alignment = new(0.5f, 0.5f) },
            }.With(BuildChordLabels(element.Text ?? "")),
            Parts.Text(
                ChordWords.ToPrintedSigns(element.Text ?? ""), "Title 3", Anchored.Inside(6, 60, 6, 4), "text-primary",
                HorizontalAlignment.Center, VerticalAlignment.Middle),
        };
    }
}
