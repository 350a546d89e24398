/*
 * Builds a row of chips that scrolls sideways, for the active filters of a song search and two
 * switches. `Build` creates the row once, and each `Render` empties and refills it from the JSON
 * and the state of the play page. The chips keep no filter state themselves: their clicks call the
 * page.
 */
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

[GenerateJson("browser_filters")]
internal sealed partial record BrowserFilterItem() : CardItem
{
    public IReadOnlyList<SongFilter> Content { get; init; } = [];
}

/// <summary>A filter of a song search.</summary>
/// <param name="Type">"genre" or "chord".</param>
[GenerateJson]
internal sealed partial record SongFilter(string Value = "", string Type = "");

/// <summary>Shows the filters of a song search as chips, small buttons that remove them. Chords that the row of chords
/// above already shows get no chip.</summary>
public sealed class BrowserFilterRenderer : ContentItemRenderer
{
    public const float Height = Chips.Height + 8;

    private readonly SceneObject _chips;

    private BrowserFilterRenderer(SceneObject chips) => _chips = chips;

    public static SceneObject Build()
    {
        // The row is tied to the left edge and fills the height, while its width follows the
        // chips, so it can grow beyond the view and be scrolled.
        RectNode row = new() { AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f) };
        SceneObject chips = new("Chips")
        {
            row, new HorizontalGroup
            {
                Spacing = 8, Alignment = new(0, 0.5f), Padding = new(PageFrame.Margin, 0),
            },
            new SizeToContent { Horizontal = Fit.Preferred },
        };
        // The view reaches past both sides by the page margin, and the row's padding adds the same
        // margin back. Chips thus start in line with the page but can scroll to its edge.
        return new("Filters")
        {
            Anchored.Top(Height), new Group(), new BrowserFilterRenderer(chips),
            new SceneObject("View")
            {
                Anchored.Inside(-PageFrame.Margin, 0, -PageFrame.Margin, 0), new Mask { Outset = 4 }, new FocusRow(),
                new ScrollView { Content = row, Horizontal = true, Vertical = false }, chips,
            },
        };
    }

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // The chips are built again, so the keyboard focus is restored afterwards.
        var focusedChip = Stage.Running.Keys.Focused is Control { Object: var chip } && chip.IsBelow(_chips)
            ? chip.Name
            : "";
        // The focused chip's name has to be read before this, as the chip is removed here. In a
        // context other than a play page the row then stays empty.
        _chips.ReplaceChildren();
        if (context is not PlayPageViewContent page)
            return;
        foreach (var filter in new BrowserFilterItem(json).Content)
        {
            var value = filter.Value;
            // Any type other than "genre" is treated as a chord.
            if (filter.Type == "genre")
                _chips.Add(Chips.Removable(page.GetDisplayTag(value), () => page.ToggleGenre(value, false)));
            else if (!ChordFilter.HasChord(value))
                _chips.Add(Chips.Removable(ChordNames.GetPrintedName(value), () => page.RemoveChord(value)));
        }

        if (SongVocals.IsFilterUseful)
        {
            _chips.Add(Chips.Choice(
                "With vocals", page.PlayPage.VocalsMode == VocalsMode.VocalsOnly,
                isOn => page.SetVocalsMode(isOn ? VocalsMode.VocalsOnly : VocalsMode.All), "microphone"));
        }

        // This switch appears even if the search has no filters.
        _chips.Add(Chips.Choice(
            "Richer chords", page.PrefersExtendedChords, page.SetExtendedChords, "chord-grid"));
        // The new chip is found by its name. If the focused filter was itself removed, nothing
        // matches and no focus is set.
        if (focusedChip.Length > 0 && _chips.Find(focusedChip)?.Get<Control>() is { } sameChip)
            Stage.Running.Keys.Focus(sameChip);
    }
}
