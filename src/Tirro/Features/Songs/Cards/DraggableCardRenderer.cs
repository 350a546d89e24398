/*
 * Shows a song as a row that is moved by dragging or with the arrow keys, and leaves the
 * reordering to the page's IDraggableCardContext. A DragHandle calls BeginDrag, MoveCopy and
 * EndDrag in turn: a second card is put into the context's overlay, follows the pointer, then
 * glides to where this card now stands. The field _copy is set only from BeginDrag until EndDrag
 * or DisableStep, and tells the handlers whether a drag is running.
 */
using Tirro.Shell;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>The card of a song that can be dragged to another position in its playlist. A copy of the card follows the
/// pointer.</summary>
public sealed class DraggableCardRenderer : ContentItemRenderer
{
    public const float Height = 72;

    private const float SettleSeconds = 0.2f;
    private const float DraggedAlpha = 0.15f;

    private JsonNode _json = JsonNode.Missing;
    private IDraggableCardContext? _context;
    private RectNode? _copy;
    private Vector2 _copyStart;
    private Routine? _positionReports;

    private DraggableCardRenderer() { }

    public string Id => _json["id"].AsText;

    public static SceneObject Build() => new DraggableCardRenderer().BuildCard("1");

    public override void Render(JsonNode json, IContentRenderingContext context)
    {
        // Stored before the comparison, so that an unchanged item still gets a new context. With
        // another kind of context this is null, and dragging and arrow keys do nothing.
        _context = context as IDraggableCardContext;
        if (json.ToJson() == _json.ToJson())
            return;
        _json = json;
        SongItem item = new(json);
        var chords = item.ChordNames;
        var (title, details) = SongCardText.Split(item.Title, item.Subtitle);
        Body.ReplaceChildren(
            SongAvatar3.Build(Anchored.Left(10, 52, 52), item.Genre, chords),
            Parts.Line(title, "Title 2", Anchored.Inside(74, 13, 52, Height - 13 - 24)),
            Parts.Line(details, "Caption 2", Anchored.Inside(74, 38, 52, Height - 38 - 18)),
            Parts.Icon("drag", Anchored.Right(16, 24, 24), "text-secondary"));
    }

    /// <summary>Removes the copy, since the playlist may change or the page may close during a drag.</summary>
    protected override void DisableStep()
    {
        _copy?.Object.Destroy();
        _copy = null;
        // EndDrag returns early once the copy is gone, so the card must become opaque again here.
        Object.GetOrAdd<Group>().Alpha = 1;
        base.DisableStep();
    }

    private SceneObject BuildCard(string elevation) => new("Song to move")
    {
        Anchored.Top(Height), new Group(), this,
        new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation(elevation) },
        new DragHandle
        {
            Begun = { BeginDrag }, Dragged = { MoveCopy }, Ended = { EndDrag }, Stepped = { MoveBySteps },
        },
        new FocusRing { Radius = Cards.Radius }, new HoverShade { Radius = Cards.Radius }, Body,
    };

    private void BeginDrag()
    {
        if (_context is not { } context || _copy is not null)
            return;
        DraggableCardRenderer draggedCard = new();
        var copy = draggedCard.BuildCard("2");
        context.DragOverlay.Add(copy);
        _copy = copy.Rect;
        _copy.Anchor = new(0.5f);
        _copy.Pivot = new(0.5f);
        _copy.SizeDelta = Rect.Size;
        // MoveCopy adds the whole distance from the press to this fixed start, so steps don't add
        // up.
        _copyStart = _copy.WorldPosition = Rect.WorldMiddle;
        draggedCard.Render(_json, context);
        Object.GetOrAdd<Group>().Alpha = DraggedAlpha;
        _positionReports = StartRoutine(ReportPosition(context, _copy));
    }

    /// <summary>Reports the copy's position to the page in each frame, not only when the pointer moves: the list may
    /// scroll under it.</summary>
    private IEnumerator<Wait> ReportPosition(IDraggableCardContext context, RectNode copy)
    {
        while (true)
        {
            context.DragSongCard(Id, copy.WorldMiddle);
            yield return Wait.NextFrame;
        }
    }

    private void MoveCopy(Vector2 distance) => _copy?.WorldPosition = _copyStart + distance;

    private void EndDrag()
    {
        if (_copy is not { } copy)
            return;
        // Cleared before the animation, so a new drag can begin meanwhile. From here on the tween
        // destroys the copy, whether it completes or is killed.
        _copy = null;
        _positionReports?.Stop();
        // The gap is measured in world units but the tween moves the local position: at a scale of
        // 2, a gap of 100 becomes 50.
        var scale = copy.ToWorld.M11;
        copy.TweenPosition(copy.Position + (Rect.WorldMiddle - copy.WorldMiddle) / scale, SettleSeconds)
            .Completed(copy.Object.Destroy).Killed(copy.Object.Destroy);
        Object.GetOrAdd<Group>().TweenAlpha(1, SettleSeconds);
    }

    private void MoveBySteps(int steps) => _context?.MoveCard(Id, steps);
}
