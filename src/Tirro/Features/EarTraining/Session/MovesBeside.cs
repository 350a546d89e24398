namespace Tirro.EarTraining;

/// <summary>On a phone that lies, its object stands in another place, where there is room.</summary>
internal sealed class MovesBeside(SceneObject home, SceneObject beside) : BasicUIComponentModifier
{
    public override void Refresh()
    {
        var place = LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny) ? beside : home;
        if (Object.Parent != place)
            Object.SetParent(place);
    }
}
