using Tirro.UI;

namespace Tirro.Practice;

/// <summary>The button that rotates a chord diagram. Its icon shows the direction.</summary>
internal sealed class RotateDiagramButton : Component
{
    public void UpdateImage(FretBoardOrientation orientation) => Object.GetBelow<Icon>(withInactive: true)?.Shape =
        Theme.Icon(orientation == FretBoardOrientation.Horizontal ? "rotate-back" : "rotate");
}
