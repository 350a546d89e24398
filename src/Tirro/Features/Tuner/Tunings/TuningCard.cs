/*
 * Builds a card as a tree of scene objects and fills it in a second step. Build creates the labels
 * and balls and shares them between the component and the tree, so that Init can later change what
 * is shown. A tap goes to the page, which stores the tuning and then calls Select or Deselect on
 * its cards; the card doesn't mark itself.
 */
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>A card with the name of a tuning and the notes of its strings. On the settings page a tap selects the
/// tuning.</summary>
public sealed class TuningCard : Component
{
    /// <summary>
    /// Also the height of the grid's cells on the settings page, so both change together.
    /// </summary>
    public const float Height = 92;

    private const float BallSize = 34;
    /// <summary>
    /// From one ball's edge to the same edge of the next, which leaves a gap of 40 - 34 = 6. Four
    /// balls take 3 * 40 + 34 = 154, within the 180 that the words keep free on the right.
    /// </summary>
    private const float BallStep = 40;
    private const int StringCount = 4;

    private UkuleleSettingsViewContent? _page;

    public required TextLabel Title { get; init; }
    public required TextLabel Subtitle { get; init; }
    public required IReadOnlyList<TextLabel> Notes { get; init; }
    public required IReadOnlyList<RoundedImage> NoteBackgrounds { get; init; }
    public required Group Border { get; init; }
    public required Group CheckMark { get; init; }

    public TuningType TuningType { get; private set; }

    public static SceneObject Build()
    {
        TextLabel[] notes =
        [
            .. Enumerable.Range(0, StringCount).Select(static _ =>
                Parts.Label("", "Title 2", "text-primary", HorizontalAlignment.Center, VerticalAlignment.Middle)),
        ];
        RoundedImage[] balls = [.. notes.Select(static _ => new RoundedImage { Radius = CornerRadius.Capsule })];
        TuningCard card = new()
        {
            Title = Parts.Label("", "Title 1"), Subtitle = Parts.Label("", "Caption 1"), Notes = notes,
            NoteBackgrounds = balls,
            Border = new(), CheckMark = new(),
        };
        // The balls are placed from the right edge, so the offset shrinks as the index grows: the
        // first string gets 3 * 40 = 120 beyond the padding, the last gets 0. The notes thus read
        // from left to right in the order of the strings.
        return new SceneObject("Tuning")
        {
            new LayoutElement { Preferred = new(-1, Height) }, card,
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") },
            new Button { Clicked = { card.OnClick } }, new FocusRing { Radius = Cards.Radius },
            new HoverShade { Radius = Cards.Radius },
            new SceneObject("Chosen")
            {
                card.Border,
                new RoundedImage
                {
                    Radius = Cards.Radius, Colour = Theme.Colour("blue/50"), Border = 2,
                    BorderColour = Theme.Colour("border-selected"),
                },
            },
            new SceneObject("Words")
            {
                Anchored.Inside(Cards.Padding, 0, 180, 0),
                new VerticalGroup { Alignment = new(0, 0.5f), ForceExpand = (true, false) },
                new SceneObject("Title") { card.Title }, new SceneObject("Subtitle") { card.Subtitle },
            },
            new SceneObject("Check")
            {
                new RectNode { Anchor = Vector2.One, Position = new(-8, -6), SizeDelta = new(26, 26) }, card.CheckMark,
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/700") },
                Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
            },
        }.With(notes.Select((note, i) => new SceneObject("Note")
        {
            Anchored.Right(Cards.Padding + (StringCount - 1 - i) * BallStep, BallSize, BallSize), balls[i],
            new SceneObject("Name") { note },
        }));
    }

    public void Init(UkuleleTuning tuning, UkuleleSettingsViewContent page)
    {
        _page = page;
        InitWithoutViewContent(tuning);
    }

    /// <summary>Shows a tuning on a card that can't be selected.</summary>
    public void InitWithoutViewContent(UkuleleTuning tuning)
    {
        // Also names the scene object, which Build calls "Tuning" on every card.
        Object.Name = tuning.title;
        Title.Text = tuning.title;
        Subtitle.Text = tuning.subtitle;
        // Expects at most StringCount strings, since there are only that many labels. With fewer,
        // the remaining labels keep their former text, which is empty on a new card.
        for (var i = 0; i < tuning.strings.Count; i++)
            Notes[i].Text = ChordNames.GetPrintedName(tuning.strings[i]);
        foreach (var background in NoteBackgrounds)
            background.Colour = Theme.Colour(tuning.color);
        Deselect();
        TuningType = tuning.tuningType;
    }

    /// <summary>
    /// Changes only the look. The border and the check mark stay in the tree and are shown or
    /// hidden by their alpha.
    /// </summary>
    public void Select() => Border.Alpha = CheckMark.Alpha = 1;

    public void Deselect() => Border.Alpha = CheckMark.Alpha = 0;

    /// <summary>
    /// Does nothing on a card that was filled without a page.
    /// </summary>
    public void OnClick() => _page?.SelectTuning(TuningType);
}
