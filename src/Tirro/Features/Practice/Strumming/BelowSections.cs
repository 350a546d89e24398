using Orvo.UI.Visual;
using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Keeps a pattern below the switch for its video while there is one. On a wide screen that stands
/// elsewhere.</summary>
internal sealed class BelowSections(SceneObject sections, float top) : BasicUIComponentModifier
{
    private const float Gap = 12;

    private static bool IsWide => LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.PhoneLandscapeAny)
        || LayoutManager.IsCurrentLayoutCompatibleTo(LayoutType.TabletAny);

    public override void Refresh() => Rect.Position = Rect.Position with
    {
        Y = -top - (sections.Active && !IsWide ? Segments.Height + Gap : 0),
    };
}
