/*
 * Builds a page with one panel per entry of Steps, set inside a masked frame below the title bar.
 * The local Panel function makes each panel, and its buttons call ScrollTo on the one paginator
 * that they all capture.
 */
using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Steps on sliding panels, with buttons to continue and back.</summary>
public static class PanelsScene
{
    private static readonly string[] Steps = ["What you would lose", "Are you sure?", "Done"];

    public static SceneObject Build()
    {
        CarouselPaginator panels = new() { DeactivateOtherPages = true };
        return new("Panels")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("Panels"),
            new SceneObject("Frame")
            {
                Anchored.Inside(0, PageFrame.TitleHeight, 0, 0), new Mask(),
                new SceneObject("Panels") { RectNode.Fill(), panels }.With(Steps.Select(Panel)),
            },
        };

        SceneObject Panel(string title, int step)
        {
            // Step 2 of the three is the last, so its main button scrolls to 0; steps 0 and 1
            // scroll to 1 and 2.
            var isLast = step == Steps.Length - 1;
            SceneObject panel = new(title)
            {
                Text(title, "Heading 1", Anchored.Top(60, 200, 20), null, HorizontalAlignment.Center),
                Buttons.Primary(isLast ? "From the beginning" : "Go on", () => panels.ScrollTo(isLast ? 0 : step + 1),
                    Anchored.Bottom(Buttons.Height, 104, 20)),
            };
            // The first panel gets no back button, so step - 1 can't fall below 0.
            if (step > 0)
            {
                panel.Add(Buttons.Secondary(
                    "Back", () => panels.ScrollTo(step - 1), Anchored.Bottom(Buttons.Height, 40, 20)));
            }

            return panel;
        }
    }
}
