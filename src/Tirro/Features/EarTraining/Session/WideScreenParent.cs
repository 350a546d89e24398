using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Moves its object to another parent on wide screens.</summary>
internal sealed class WideScreenParent(SceneObject home, AnswerArea room) : BasicUIComponentModifier
{
    public override void Refresh()
    {
        var place = LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny) ? room.AboveBar
            : LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny) ? room.Aside : home;
        if (Object.Parent != place)
            Object.SetParent(place);
    }
}

/// <summary>The places for answers that aren't below their question: above the bar, which is beside the question on a
/// low screen, or in the right half of a large screen.</summary>
internal sealed class AnswerArea(SceneObject aboveBar)
{
    public SceneObject AboveBar { get; } = aboveBar;

    public SceneObject Aside { get; } = new("Aside")
    {
        RightHalf(), new VerticalGroup { ForceExpand = (true, false) }, new ReadingWidth { Top = 0 },
    };

    private static RectNode RightHalf()
    {
        RectNode place = new() { AnchorMin = new(0.5f, 0), AnchorMax = Vector2.One };
        place.SetOffsets(new(0, SessionBar.Height + 16), new(0, -PageFrame.TitleHeight - 28));
        return place;
    }
}

/// <summary>Leaves the right half of a large screen to the answers while there are any.</summary>
internal sealed class HalfWidthWhileAnswering : BasicUIComponentModifier
{
    public bool IsAsking
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    }

    public override void Refresh() => Rect.AnchorMax =
        new(IsAsking && LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny) ? 0.5f : 1, 1);
}
