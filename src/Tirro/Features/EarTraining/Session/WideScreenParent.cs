using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>Moves its object to another parent on wide screens.</summary>
internal sealed class WideScreenParent(SceneObject narrowParent, AnswerArea answerArea) : BasicUIComponentModifier
{
    public override void Refresh()
    {
        var parent = LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny) ? answerArea.AboveBar
            : LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny) ? answerArea.RightHalf : narrowParent;
        if (Object.Parent != parent)
            Object.SetParent(parent);
    }
}

/// <summary>Where the answers are if there is no space for them below their question. In a low window that is above the
/// bar, which is then beside the question. In a large one it is the right half.</summary>
internal sealed class AnswerArea(SceneObject aboveBar)
{
    public SceneObject AboveBar { get; } = aboveBar;

    public SceneObject RightHalf { get; } = new("Aside")
    {
        BuildRightHalf(), new VerticalGroup { ForceExpand = (true, false), Alignment = new(0, 0.5f) },
        new ReadingWidth { Top = 0 },
    };

    private static RectNode BuildRightHalf()
    {
        RectNode rect = new() { AnchorMin = new(0.5f, 0), AnchorMax = Vector2.One };
        rect.SetOffsets(new(0, SessionBar.Height + 16), new(0, -PageFrame.TitleHeight - 28));
        return rect;
    }
}

/// <summary>Leaves the right half of a large screen to the answers while there are any. The question is then in the
/// middle of the left one.</summary>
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

    public override void Refresh()
    {
        var isBeside = IsAsking && LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny);
        Rect.AnchorMax = new(isBeside ? 0.5f : 1, 1);
        Object.Get<ScrollView>()?.Content?.Object.Get<VerticalGroup>()?.Alignment = new(0, isBeside ? 0.5f : 1);
    }
}
