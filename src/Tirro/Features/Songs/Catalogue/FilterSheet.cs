/*
 * Builds a sheet over the songs page for choosing genres, vocals and sort order. Each control
 * calls the page at once, so no step applies the choices at the end: the lower buttons close the
 * sheet, and one also saves the results. Content reads the page's state when the sheet is built
 * and puts the parts in a single list, or in two columns when the surface is wider than high.
 * Counter listens to the page and keeps the number on the button current.
 */
using Orvo.UI.Visual;
using Tirro.Model;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Browser;

/// <summary>All ways to narrow and to sort the songs, over the page that follows them.</summary>
internal static class FilterSheet
{
    private const string WithVocals =
        "Shows only songs that have a vocal track. You can still toggle it on or off inside the karaoke.";

    private const string WithoutVocals = "Shows only instrumental songs that don't include a vocal track.";

    /// <summary>
    /// Also the width into which Genres breaks its chips when there are two columns, so both have
    /// to change together.
    /// </summary>
    private const float ColumnWidth = 268;
    private const float GapAbove = 2;
    private const float TipHeight = 46;

    /// <summary>There headings have their words.</summary>
    private const float BelowMiddle = 3;

    /// <summary>
    /// The order of the choices on the card. Choose turns the index of a choice back into a mode
    /// through this array.
    /// </summary>
    private static readonly SortingMode[] Orders =
    [
        SortingMode.Relevance, SortingMode.Favorite, SortingMode.Genre, SortingMode.Song, SortingMode.Artist,
        SortingMode.RecentlyAdded,
    ];

    /// <summary>On a phone that lies there is room beside, not below.</summary>
    private static bool IsLow => Stage.Running.Surface is { } surface && surface.Width > surface.Height;

    public static void Show(PlayPageViewContent page) =>
        SheetFrame.Show("Filter and sort", sheet => Content(page, sheet));

    /// <summary>
    /// The result is both the label of a choice and the name by which ShowWay finds it, so names
    /// must differ from each other.
    /// </summary>
    public static string NameOf(SortingMode order) => order switch
    {
        SortingMode.Favorite => "Favourites",
        SortingMode.RecentlyAdded => "Recently added",
        _ => order.ToString(),
    };

    private static IEnumerable<SceneObject> Content(PlayPageViewContent page, Dismissible sheet)
    {
        var now = page.PlayPage;
        // The index of a segment is cast to VocalsMode and back, so the labels must stay in the
        // order of the enum's values.
        var vocals = Segments.Build(
            ["All", "Vocals", "No vocals"], (int)now.VocalsMode, mode => page.SetVocalsMode((VocalsMode)mode),
            Place.Middle(372, 48), style: Segments.Style.Strong);
        // Inactive until Explain opens the tip; Closing deactivates it again.
        SceneObject room = new("Room", active: false) { new LayoutElement { Preferred = new(-1, TipHeight) } };
        SceneObject[] narrowing =
        [
            Sections.Heading("Genre"), .. Genres(page, now.Tags ?? []), Vocals(page, vocals, room, sheet), vocals, room,
        ];
        SceneObject[] sorting = [Sections.Heading("Sort by"), Order(page)];
        return
        [
            Sections.Title("Filter and sort", "Clear", () =>
            {
                page.ClearSearchFieldAndChords();
                sheet.Dismiss();
            }),
            .. IsLow ? [Columns(narrowing, sorting)] : narrowing.Concat(sorting),
            .. Found(page, sheet),
        ];
    }

    private static SceneObject Columns(params IEnumerable<SceneObject[]> columns) => new SceneObject("Columns")
    {
        new HorizontalGroup { Spacing = 24, Alignment = new(0, 1) },
    }.With(columns.Select(static column => new SceneObject("Column")
    {
        new LayoutElement { Preferred = new(ColumnWidth, -1) },
        new VerticalGroup { Spacing = 10, ForceExpand = (true, false) },
    }.With(column)));

    /// <summary>
    /// Sorted and matched by key, while the chip shows the value.
    /// </summary>
    private static IEnumerable<SceneObject> Genres(PlayPageViewContent page, IEnumerable<string> chosen) =>
        Chips.Rows(IsLow ? ColumnWidth : 372, page.Genres.OrderBy(static genre => genre.Key).Select(genre =>
            (genre.Value, Chips.Choice(
                genre.Value, chosen.Contains(genre.Key), isOn => page.ToggleGenre(genre.Key, isOn)))));

    /// <summary>With a sign that tells what the choice below means, in room that opens for it.</summary>
    private static SceneObject Vocals(
        PlayPageViewContent page, SceneObject choice, SceneObject room, Dismissible sheet)
    {
        Tooltip? tip = null;
        var info = Place.Right(-8, 40, 40);
        info.Position -= new Vector2(0, BelowMiddle);
        return Sections.Heading("Vocals").With(Buttons.Icon("info", Explain, info));

        void Explain()
        {
            // A second press closes the tip. If it has gone in another way, Exists is false and
            // the press opens a new one.
            if (tip is { Exists: true })
            {
                tip.Hide();
                tip = null;
                return;
            }

            // The room opens first and the layout runs at once, because the corners read next must
            // be those after the sheet has made space.
            room.Active = true;
            Stage.Running.Layout.Now(sheet.Object);
            var corners = choice.Rect.WorldCorners();
            // The text is chosen when the tip opens; "All" gets the same one as "Vocals".
            tip = Tooltip.Show(
                Tooltips.Build, room,
                page.PlayPage.VocalsMode == VocalsMode.NoVocalsOnly ? WithoutVocals : WithVocals,
                (corners[0] + corners[3]) / 2);
            // Tied to the tip's own destruction, so the room also closes when something other than
            // this button removes the tip.
            tip.Object.Add(new Closing(room));
        }
    }

    private static SceneObject Order(PlayPageViewContent page)
    {
        var now = page.PlayPage;
        // Only the exact text "True" counts as reversed; null or "true" does not. Both variables
        // are then changed by the local functions below, which send them to the page together.
        var (order, isReversed) = (now.SortingMode, now.SortReverse == "True");
        SceneObject way = new("Way") { Place.Right(0, 120, 32) };
        // Assigned before the card is built because Choose, passed to it, reaches this variable
        // through ShowWay.
        SceneObject? card = null;
        card = Choices.Card("Order", [.. Orders.Select(NameOf)], Array.IndexOf(Orders, order), Choose);
        ShowWay();
        return card;

        void Choose(int index)
        {
            order = Orders[index];
            page.SetSortingMode(order, isReversed);
            ShowWay();
        }

        void Turn()
        {
            isReversed = !isReversed;
            page.SetSortingMode(order, isReversed);
            ShowWay();
        }

        // Only names go from A to Z.
        void ShowWay()
        {
            // The link is rebuilt each time, as its label depends on the direction. For orders
            // without names the object stays empty.
            way.DestroyChildren();
            if (order is not (SortingMode.Genre or SortingMode.Song or SortingMode.Artist))
                return;
            // Moves the link into the selected choice: after a change from Song to Artist it sits
            // in "Artist".
            way.SetParent(card?.Find(NameOf(order)));
            way.Add(Buttons.Link(isReversed ? "Z to A" : "A to Z", Turn, RectNode.Fill(), "sort"));
        }
    }

    /// <summary>What can be done with the songs that the page finds meanwhile.</summary>
    private static SceneObject[] Found(PlayPageViewContent page, Dismissible sheet)
    {
        var show = Buttons.Primary("Show songs", sheet.Dismiss);
        var save = Buttons.Quiet("Save as a playlist", () =>
        {
            sheet.Dismiss();
            page.SaveResultsAsPlaylist();
        });
        // Sits on the button itself, so its subscription ends when the button is destroyed.
        show.Add(new Counter(page) { Show = show.Require<SimpleButton>(), Save = save.Require<SimpleButton>() });
        return [new("Gap") { new LayoutElement { Preferred = new(-1, GapAbove) } }, show, save];
    }

    /// <summary>The room goes with the tip that was in it.</summary>
    private sealed class Closing(SceneObject room) : Component
    {
        protected override void DestroyStep() => room.Active = false;
    }

    private sealed class Counter(PlayPageViewContent page) : LifecycleBehaviour
    {
        public required SimpleButton Show { get; init; }

        public required SimpleButton Save { get; init; }

        protected override void StartStep()
        {
            // Later changes arrive through the subscription; the direct call below fills in the
            // text for the state at opening.
            SubscribeUntilDestroy(page.Changed, _ => Count());
            Count();
        }

        private void Count()
        {
            var count = page.SongCount;
            // For example, 0 gives "No songs found" and disables both buttons, 1 gives "Show 1
            // song", and 12 gives "Show 12 songs".
            Show.Text = count switch { 0 => "No songs found", 1 => "Show 1 song", _ => $"Show {count} songs" };
            Show.Disabled = Save.Disabled = count == 0;
        }
    }
}
