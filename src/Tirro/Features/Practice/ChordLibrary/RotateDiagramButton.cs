using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Turns the diagram of a chord. Its picture shows to which side.</summary>
internal sealed class RotateDiagramButton : Component
{
    public void UpdateImage(FretBoardOrientation orientation) => Object.GetBelow<Icon>(withInactive: true)?.Shape =
        Theme.Icon(orientation == FretBoardOrientation.Horizontal ? "rotate-back" : "rotate");
}
