/*
 * Puts the learner's choice on the screen: the marked buttons, the list, the hearts and the
 * diagram. RefreshChordView is where the changes meet; it rereads the current values instead of
 * taking them as arguments, so it can be called after any of them. It draws the diagram first and
 * then lets ShowVideo hide what a video replaces, an order that has to stay.
 */
using Orvo.UI;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Practice;

/// What the page shows of the learner's choice.
public sealed partial class ChordLibraryPageViewContent
{
    /// <summary>
    /// Holds the buttons made by FillList, which destroys them on its next run.
    /// </summary>
    private readonly List<ChordSelectionButton> _listButtons = [];
    private IReadOnlyList<string> _activeDropdownOptions = [];

    public required IReadOnlyList<ChordSelectionButton> RootButtons { get; init; }

    public required ChordSelectionButton TypeButton { get; init; }
    public required ChordSelectionButton BeginnerButton { get; init; }
    public required ChordSelectionButton FavouritesButton { get; init; }

    /// Offers the chords on an upright screen.
    public required ChordDropdown Dropdown { get; init; }

    /// Offers them on a wide one.
    public required TextLabel ListTitle { get; init; }
    public required SceneObject ListParent { get; init; }
    public required ScrollView ListScroll { get; init; }

    /// Each is seen only on screens of its shape.
    public required IReadOnlyList<SceneObject> Portrait { get; init; }
    public required IReadOnlyList<SceneObject> Landscape { get; init; }

    /// Of an upright screen that is too short for everything.
    public required ScrollView PageScroll { get; init; }

    /// Makes the button of a chord in the list.
    public required Func<string, Action, ChordSelectionButton> ListButton { get; init; }

    public required ChordCard Card { get; init; }

    private TirroFretboard Fretboard => Card.Fretboard;

    public void Hear()
    {
        // While the fingerings or the chord are missing, nothing is played.
        if (Fretboard is { FretboardFingering: { } chords, Chord: { } chord })
            Card.Strum.Play(chords, chord);
    }

    public void ToggleChordDiagramRotation()
    {
        var isUpright = Fretboard.Orientation == FretBoardOrientation.Vertical;
        Fretboard.SetFretboardOrientation(
            isUpright ? FretBoardOrientation.Horizontal : FretBoardOrientation.Vertical);
        // Swaps the sides to fit the turned fretboard: 200 by 300 becomes 300 by 200, and a second
        // turn restores it.
        var size = Fretboard.Rect.SizeDelta;
        Fretboard.Rect.SizeDelta = new(size.Y, size.X);
    }

    private void ShowLayout(Orientations orientation)
    {
        var isPortrait = orientation == Orientations.Portrait;
        foreach (var shown in Portrait)
            shown.Active = isPortrait;
        foreach (var shown in Landscape)
            shown.Active = !isPortrait;
        PageScroll.Enabled = isPortrait;
        // Goes back to the top, since an offset from the upright layout would otherwise remain
        // where scrolling is disabled.
        PageScroll.NormalisedPosition = new(0, 1);
        RefreshChordView();
    }

    private void ShowKind(ChordLibraryDropdownType type)
    {
        var isFavourites = type is ChordLibraryDropdownType.Favorites or ChordLibraryDropdownType.FavoritesDisabled;
        // The other kinds show the name of their enum member, so renaming a member changes the
        // title on the page.
        ListTitle.Text = isFavourites ? "Favourites" : $"{type}";
        Mark(TypeButton, type == ChordLibraryDropdownType.Type);
        Mark(BeginnerButton, type == ChordLibraryDropdownType.Beginner);
        Mark(FavouritesButton, isFavourites);
        ShowRoots();
    }

    /// Only a chord that was looked up by its root has one marked.
    private void ShowRoots()
    {
        var isByRoot = DropdownType.Value == ChordLibraryDropdownType.Type;
        foreach (var button in RootButtons)
            Mark(button, isByRoot && button.Chords.Contains(_currentChordBase));
    }

    private static void Mark(ChordSelectionButton button, bool isSelected)
    {
        if (isSelected)
            button.Select();
        else
            button.Unselect();
    }

    private void FillList()
    {
        foreach (var button in _listButtons)
            button.Object.Destroy();
        _listButtons.Clear();
        foreach (var chord in _activeDropdownOptions)
        {
            // Choosing only writes the selected chord; the button's mark is set in
            // RefreshChordView.
            var button = ListButton(chord, () => SelectedChord.Swap(_ => chord));
            _listButtons.Add(button);
            ListParent.Add(button);
        }
    }

    private void RefreshChordView()
    {
        var (chord, type) = (SelectedChord.Value, DropdownType.Value);
        var isThere = type != ChordLibraryDropdownType.FavoritesDisabled;
        var favourites = FavouriteChords.Value;
        Card.Chord.Active = isThere;
        Card.NoFavourites.Active = !isThere;
        Card.OneFavourite.Active = type == ChordLibraryDropdownType.Favorites && favourites.Count == 1;
        Card.Unfavourite.Active = favourites.Contains(chord);
        Card.Favourite.Active = !Card.Unfavourite.Active;
        Dropdown.Show(_activeDropdownOptions, chord);
        foreach (var button in _listButtons)
            Mark(button, button.Chord == chord);
        // Relies on the marks set just before, and does nothing if the chord isn't in the list.
        if (_listButtons.Find(static button => button.IsSelected) is { } chosen)
            ListScroll.Reveal(chosen.Rect, 8);
        // Without favourites there is no chord to draw. Going back to the diagram state also makes
        // ShowVideo below close a video that is still open.
        if (isThere)
            Draw(chord);
        else
            States.SelectedIndex = (int)(_libraryState = ChordLibraryState.Diagram);
        ShowVideo(chord);
    }

    /// The same chord lies elsewhere now.
    private void DrawAnew()
    {
        // Clears the fretboard so that the chord is set afresh, although its name is the same as
        // before.
        Fretboard.SetChord(null, false);
        RefreshChordView();
    }

    private void Draw(string chord)
    {
        // Until the fingerings are there, the name, advice and diagram stay as they are.
        if (Fretboard.FretboardFingering is not { } chords)
            return;
        var isKnown = true;
        Card.Name.Text = ChordNames.Say(chord);
        try
        {
            // An unknown chord may have left the fretboard inactive, so it is activated before it
            // gets the next one.
            Fretboard.Object.Active = true;
            Fretboard.SetChord(chord, true);
            Card.Advice.Text = OfferedChords.Advice(chords, chord);
        }
        catch (KeyNotFoundException)
        {
            isKnown = false;
            Card.Advice.Text = "";
        }

        // A chord that the fingerings don't contain ends in the catch above; its diagram and the
        // buttons for it then give way to the notice.
        Fretboard.Object.Active = Card.Rotate.Active = Card.Hear.Active = isKnown;
        Card.NoChord.Active = !isKnown;
    }
}
