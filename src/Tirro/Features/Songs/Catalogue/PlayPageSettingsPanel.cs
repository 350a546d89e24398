using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The sheet with the filters and the sorting of the songs page, which updates the page while it is
/// open.</summary>
internal sealed class PlayPageSettingsPanel(PlayPageViewContent page)
{
    private const float ColumnWidth = 268;
    private const float GapAbove = 2;

    /// <summary>The open sheet, or the last one.</summary>
    private Dismissible? _sheet;

    /// <summary>Whether the filters and the sorting stand side by side, since there is no space for one below the
    /// other.</summary>
    private static bool IsPhoneLandscape => LayoutManager.IsLandscape;

    public void SetPanelVisible(bool isVisible)
    {
        if (!isVisible)
            _sheet?.Dismiss();
        else
            SheetFrame.Show("Filter and sort", Build);
    }

    private IEnumerable<SceneObject> Build(Dismissible sheet)
    {
        _sheet = sheet;
        // The learner can also close it by a swipe or by leaving the page.
        sheet.Dismissed.WhenSettled(page.CloseSettingsPanel);
        SceneObject content = new("Content") { new VerticalGroup { Spacing = 10, ForceExpand = (true, false) } };
        content.Add(new RebuildOnOrientationChange(Fill));
        Fill();
        return [content];

        void Fill() => content.ReplaceChildren(BuildContent(sheet));
    }

    private IEnumerable<SceneObject> BuildContent(Dismissible sheet)
    {
        SceneObject[] filters =
        [
            Sections.Heading("Genre"), .. GenreFilter.Build(page, IsPhoneLandscape ? ColumnWidth : 372),
            .. SongVocals.IsFilterUseful ? new PlayPageVocals(page, sheet).Rows : [],
        ];
        SceneObject[] sorting = [Sections.Heading("Sort by"), new PlayPageSort(page).Object];
        return
        [
            Sections.Title("Filter and sort", "Clear", () =>
            {
                page.ClearSettings();
                page.CloseSettingsPanel();
            }),
            .. IsPhoneLandscape ? [BuildColumns(filters, sorting)] : filters.Concat(sorting),
            .. BuildResultButtons(),
        ];
    }

    private static SceneObject BuildColumns(params IEnumerable<SceneObject[]> columns) => new SceneObject("Columns")
    {
        new HorizontalGroup { Spacing = 24, Alignment = new(0, 1) },
    }.With(columns.Select(static column => new SceneObject("Column")
    {
        new LayoutElement { Preferred = new(ColumnWidth, -1) },
        new VerticalGroup { Spacing = 10, ForceExpand = (true, false) },
    }.With(column)));

    /// <summary>Builds the buttons for the songs that were found: to show them, and to save them as a
    /// playlist.</summary>
    private SceneObject[] BuildResultButtons()
    {
        var show = Buttons.Primary("Show songs", () =>
        {
            page.ShowResults();
            page.CloseSettingsPanel();
        });
        var save = Buttons.Tertiary("Save as a playlist", () =>
        {
            page.CloseSettingsPanel();
            page.SaveResultsAsPlaylist();
        });
        show.Add(new Counter(page) { Show = show.GetOrAdd<SimpleButton>(), Save = save.GetOrAdd<SimpleButton>() });
        return [new("Gap") { new LayoutElement { Preferred = new(-1, GapAbove) } }, show, save];
    }

    /// <summary>Shows on the buttons how many songs were found, and disables them if there are none.</summary>
    private sealed class Counter(PlayPageViewContent page) : LifecycleBehaviour
    {
        public required SimpleButton Show { get; init; }

        public required SimpleButton Save { get; init; }

        protected override void StartStep()
        {
            SubscribeUntilDestroy(page.Changed, _ => ShowCount());
            ShowCount();
        }

        private void ShowCount()
        {
            var count = page.SongCount;
            Show.Text = count switch { 0 => "No songs found", 1 => "Show 1 song", _ => $"Show {count:N0} songs" };
            Show.Disabled = Save.Disabled = count == 0;
        }
    }
}
