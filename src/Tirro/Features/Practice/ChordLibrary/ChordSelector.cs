/*
 * Connects the buttons for kinds and roots, the dropdown and the wide list to the chord library
 * page. A tap changes nothing here directly: it calls the page or sets its SelectedChord, and the
 * marks change when ShowKind, ShowRoot or Choose is called. LoadDropDownOptions has to come before
 * Choose, which marks a chord among those loaded last.
 */
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The controls of the chord library with which the learner chooses a chord: by its root, among those for
/// beginners, or among favourites.</summary>
internal sealed class ChordSelector
{
    private const float TileHeight = 44;

    private readonly ChordLibraryPageViewContent _page;
    private readonly ChordSelectionButton _type;
    private readonly ChordSelectionButton _beginner;
    private readonly ChordSelectionButton _favourites;
    private readonly ChordSelectionButton[] _roots;
    private readonly ChordDropdown _dropdown;
    private readonly ChordList _list = new();
    private readonly List<ChordSelectionButton> _listButtons = [];
    /// <summary>
    /// Kept between the two calls because the dropdown takes its options together with the chosen
    /// chord.
    /// </summary>
    private IReadOnlyList<string> _chords = [];

    public ChordSelector(ChordLibraryPageViewContent page)
    {
        _page = page;
        _type = ChordSelectionButtons.BuildKind("Type", page.SelectType);
        _beginner = ChordSelectionButtons.BuildKind("Beginner", page.SelectBeginnerChords);
        _favourites = ChordSelectionButtons.BuildKind("Favourites", page.SelectFavourites, "heart");
        // A tap passes on the first name of the root, so the button for "C#" and "Db" selects
        // "C#".
        _roots =
        [
            .. OfferedChords.Roots.Select(
                names => ChordSelectionButtons.BuildRoot(names, () => page.ResetChordLibrarySelectionTo(names[0]))),
        ];
        _dropdown = new(Anchored.Top(52, 160, PageFrame.Margin), DropDownValueSelected);
        Kinds = BuildKinds(_type, _beginner, _favourites);
        Roots = BuildRoots(_roots);
    }

    public SceneObject Kinds { get; }

    public SceneObject Roots { get; }

    /// <summary>The list of chords in portrait.</summary>
    public SceneObject Dropdown => _dropdown.Object;

    /// <summary>The list of chords on a wide screen.</summary>
    public SceneObject List => _list.Object;

    /// <summary>Marks which kind of chords is listed, and the chosen root.</summary>
    public void ShowKind(ChordLibraryDropdownType type, string root)
    {
        // Both favourites states count as one kind, with the same title and mark. Other kinds take
        // the name of their enum value as the title.
        var isFavourites = type is ChordLibraryDropdownType.Favorites or ChordLibraryDropdownType.FavoritesDisabled;
        _list.Title.Text = isFavourites ? "Favourites" : $"{type}";
        Mark(_type, type == ChordLibraryDropdownType.Type);
        Mark(_beginner, type == ChordLibraryDropdownType.Beginner);
        Mark(_favourites, isFavourites);
        ShowRoot(type, root);
    }

    /// <summary>Marks the chosen root. Beginner chords and favourites aren't chosen by root.</summary>
    public void ShowRoot(ChordLibraryDropdownType type, string root)
    {
        // Compares with all names of a button, so "Db" marks the button that was built for "C#".
        // For the other kinds, the loop clears every root.
        foreach (var button in _roots)
            Mark(button, type == ChordLibraryDropdownType.Type && button.Chords.Contains(root));
    }

    /// <summary>Sets the chords from which the learner can choose.</summary>
    public void LoadDropDownOptions(IReadOnlyList<string> chords)
    {
        // Only the wide list is rebuilt now. The dropdown keeps its former options until Choose is
        // called.
        _chords = chords;
        LoadDropDownOptionsLandscape();
    }

    /// <summary>Marks the chosen chord in the lists of all layouts.</summary>
    public void Choose(string chord)
    {
        _dropdown.LoadDropDownOptions(_chords, chord);
        UpdateSelectedDropDownOptionLandscape(chord);
    }

    private void LoadDropDownOptionsLandscape()
    {
        // Rows are built anew for each set of chords, and they start unselected. Without a
        // following Choose, no row would be marked.
        foreach (var button in _listButtons)
            button.Object.Destroy();
        _listButtons.Clear();
        _list.IsEmpty = _chords.Count == 0;
        foreach (var chord in _chords)
        {
            var button = ChordSelectionButtons.BuildRow(chord, () => DropDownValueSelected(chord));
            _listButtons.Add(button);
            _list.Parent.Add(button);
        }
    }

    private void UpdateSelectedDropDownOptionLandscape(string chord)
    {
        foreach (var button in _listButtons)
        {
            // A chord that isn't in the list leaves all rows unmarked.
            Mark(button, button.Chord == chord);
            // BuildRow adds this component disabled. Enabling it for the selected row alone keeps
            // the rows from competing for the scroll position.
            button.Object.GetOrAdd<ScrollIntoView>().Enabled = button.IsSelected;
        }
    }

    /// <summary>
    /// May be called repeatedly with the same state: the button returns early then, and its fade
    /// doesn't start again.
    /// </summary>
    private static void Mark(ChordSelectionButton button, bool isSelected)
    {
        if (isSelected)
            button.Select();
        else
            button.Unselect();
    }

    /// <summary>
    /// Shared by the dropdown and the rows of the wide list, so both layouts choose a chord in the
    /// same way.
    /// </summary>
    private void DropDownValueSelected(string chord) => _page.SelectedChord.Swap(_ => chord);

    private static SceneObject BuildKinds(params IEnumerable<ChordSelectionButton> kinds)
    {
        var rect = Anchored.TopLeft(PageFrame.Margin, 0, 372, Chips.Height);
        return new SceneObject("Kinds")
        {
            rect,
            Responsive.Layouts(
                rect, Anchored.TopLeft(32, 0, 300, Chips.Height), Anchored.TopLeft(32, 0, 372, Chips.Height)),
            new HorizontalGroup { Spacing = 8, Alignment = new(0, 0.5f) },
        }.With(kinds.Select(static kind => kind.Object));
    }

    private static SceneObject BuildRoots(IEnumerable<ChordSelectionButton> roots)
    {
        // The heights follow from the twelve roots. Six columns need two rows, 2 * 44 + 8 = 96;
        // four columns need three, 3 * 44 + 16 = 148. Another number of roots or columns needs
        // other heights.
        var rect = Anchored.TopLeft(PageFrame.Margin, 50, 372, 2 * TileHeight + 8);
        return new SceneObject("Roots")
        {
            rect,
            Responsive.Layouts(
                rect, Anchored.TopLeft(32, 50, 300, 3 * TileHeight + 16), Anchored.TopLeft(32, 50, 372, 200)),
            new GridGroup(),
            new UIComponentGridLayoutGroupModifier
            {
                LayoutElementConfigs =
                [
                    new(LayoutType.Any, CreateGrid(6, 372)), new(LayoutType.PhoneLandscapeAny, CreateGrid(4, 300)),
                    new(LayoutType.TabletAny, CreateGrid(4, 372)),
                ],
            },
        }.With(roots.Select(static root => root.Object));
    }

    /// <summary>
    /// Divides what the gaps leave of the width among the columns. Four columns in 300 have three
    /// gaps of 8, so each cell is (300 - 24) / 4 = 69 wide. The width has to match that of the
    /// layout's rect in BuildRoots, or the cells won't fill it exactly.
    /// </summary>
    private static GridGroup CreateGrid(int columns, float width) => new()
    {
        Columns = columns, Spacing = new(8), CellSize = new((width - 8 * (columns - 1)) / columns, TileHeight),
    };
}
