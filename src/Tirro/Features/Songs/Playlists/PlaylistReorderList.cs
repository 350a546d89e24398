using Modules.Content.Music;
using Modules.Init;
using Orvo.Remoting.Storage;
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Lets the learner reorder the songs of a playlist.</summary>
public sealed class PlaylistReorderList : LifecycleBehaviour, IDraggableCardContext
{
    private const float Gap = 8;
    private const float Top = 16;

    /// <summary>The height of the areas at the top and bottom in which a dragged card scrolls the list.</summary>
    private const float EdgeHeight = 90;

    /// <summary>The maximum scrolling speed, in logical pixels a second.</summary>
    private const float MaxScrollSpeed = 900;

    private readonly Observable<string> _playlistId = new("");
    private readonly ContentBrowserRenderer _list;
    private readonly ScrollView _view;
    private IMusicContentService? _content;

    private PlaylistReorderList(ContentBrowserRenderer list, ScrollView view)
    {
        _list = list;
        _view = view;
    }

    public string PlaylistId { set => _playlistId.Value = value; }

    public required IAssetProvider Assets { get; init; }

    public SceneObject DragOverlay { get; } = new("Dragged song") { RectNode.Fill() };

    public bool Animated { get; set; }

    public static SceneObject Build(IAssetProvider assets, RectNode rect, out PlaylistReorderList order)
    {
        var column = Anchored.Top(0);
        // Not wider than a form, so that the handles stay near the titles.
        SceneObject cards = new("Cards")
        {
            column, new MaxFormWidth { MaxWidth = ReadingWidth.FormWidth + 2 * PageFrame.Margin, Margin = 0 },
        };
        // Without this, a card that is held at an edge would pull the list beyond its end.
        ScrollView view = new() { Content = column, Elastic = false };
        ContentBrowserRenderer list = new()
        {
            Content = cards, VirtualizeScrollRect = view, Spacing = Gap, TranslateDuration = 0.2f,
            Templates = [new("song_reorder", DraggableCardRenderer.Build, DraggableCardRenderer.Height)],
            Padding = new(PageFrame.Margin, Top, PageFrame.Margin, PageFrame.BarHeight + 20),
        };
        order = new(list, view) { Assets = assets };
        return new("Order") { rect, new Mask(), view, list, order, cards, order.DragOverlay };
    }

    /// <summary>Merges the new order of the visible songs with the songs of the playlist that aren't offered at the
    /// moment, and so aren't visible.</summary>
    public static IReadOnlyList<string> MergeOrder(IReadOnlyList<string> songs, IReadOnlyList<string> visibleOrder) =>
        [.. songs.TakeWhile(song => !visibleOrder.Contains(song)).Concat(visibleOrder).Concat(songs).Distinct()];

    public void DragSongCard(string id, Vector2 position)
    {
        if (_list.Content.Rect.ToLocal(position) is not { } inList
            || _view.Viewport.ToLocal(position) is not { } inView)
        {
            return;
        }
        // The y of the list is 0 at its top, and negative below.
        MoveSong(id, (int)MathF.Floor((-inList.Y - Top) / (DraggableCardRenderer.Height + Gap)));
        var fromTop = _view.Viewport.Max.Y - inView.Y;
        var fromBottom = inView.Y - _view.Viewport.Min.Y - PageFrame.BarHeight;
        var scroll = Nearness(fromBottom) - Nearness(fromTop);
        if (scroll != 0)
            _view.Velocity = new(0, scroll * MaxScrollSpeed);

        static float Nearness(float distance) => Math.Clamp(1 - distance / EdgeHeight, 0, 1);
    }

    public void MoveCard(string id, int steps) => MoveSong(id, Array.IndexOf(GetVisibleSongs(), id) + steps);

    protected override void StartStep() =>
        ServiceManager.DependOn<IMusicContentService>(typeof(PlaylistReorderList)).Then(content =>
        {
            _content = content;
            if (Exists)
                SubscribeWhileEnabled(PlaylistChooser.PlaylistModel.Zip(_playlistId), _ => Show());
        });

    private string[] GetVisibleSongs() =>
        PlaylistChooser.PlaylistModel.Value.TryGetValue(_playlistId.Value, out var playlist)
        ? [.. playlist.Songs.Where(song => _content?.IsOffered(song) == true)]
        : [];

    private void Show()
    {
        var cards = _content.CreateSongCards(GetVisibleSongs(), false).ToArray();
        foreach (var card in cards)
            card["type"] = "song_reorder";
        _list.Render(JsonNode.Object(("content", JsonNode.Array(cards))), this);
        Animated = true;
    }

    private void MoveSong(string id, int newIndex)
    {
        var songs = GetVisibleSongs().ToList();
        var oldIndex = songs.IndexOf(id);
        newIndex = Math.Clamp(newIndex, 0, songs.Count - 1);
        if (oldIndex < 0 || oldIndex == newIndex)
            return;
        songs.RemoveAt(oldIndex);
        songs.Insert(newIndex, id);
        // The playlist keeps its origin, so that updates of a shared list still reach it.
        PlaylistChooser.PlaylistModel.Cursor(_playlistId.Value).Swap(playlist => playlist is null ? null
            : new(playlist.Value with { Songs = MergeOrder([.. playlist.Value.Songs], songs) }));
    }
}
