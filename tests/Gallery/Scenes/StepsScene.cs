/*
 * Leads through four pages that share one navigation bar. Build first makes the steps, then the
 * pages whose buttons go from one step to the next, and last the card with the switch. When a step
 * appears, it gives the bar its title and back icon. The switch changes the target of the second
 * page's button, so that it leads past the third page.
 */
using Orvo.UI.Visual;
using static Tirro.UI.Parts;

namespace Gallery;

/// <summary>Steps on one page, each with its own title in the bar. The second can skip the third.</summary>
public static class StepsScene
{
    private static readonly string[] Titles = ["Tune", "Warm up", "New chords", "Play"];

    public static SceneObject Build()
    {
        var bar = Bar();
        var navigation = bar.Get<NavigationBar>()!;
        // All steps exist before any page is built, because each page's button refers to a later
        // step, and the last one to the first.
        InteractionStep[] steps = [.. Titles.Select((_, place) => new InteractionStep
        {
            OnAppear = { _ => navigation.DisplayViewConfig(ConfigOf(place), animated: true) },
        })];
        // Filled in by Page for the second step. The switch reads it only when it is used, and the
        // spread in the next line has built all pages by then.
        ConditionalNavigationButton? choosing = null;
        SceneObject[] pages = [.. Titles.Select(Page)];
        // Goes back to the first step from whichever step is active, not to the previous one. If
        // none is active, nothing happens.
        navigation.LeftButtonTapped.Add(
            () => Array.Find(steps, static step => step.Object.Active)?.NavigateTo(steps[0]));
        return new SceneObject("Steps")
        {
            new Canvas(), PageFrame.Background(), bar,
            Rows.Card("", Rows.Switch(
                "chord-grid", "I know the chords", () => choosing!.UseAlternative, on => choosing!.UseAlternative = on))
                .With(Anchored.Bottom(64, 40, 20)),
        }.With(pages);

        SceneObject Page(string title, int place)
        {
            // Wraps around: after place 3 comes 4 % 4 = 0, so the last page leads back to the
            // first.
            var next = steps[(place + 1) % steps.Length];
            // Only place 1 has a choice: normally it goes to place 2, and with the alternative to
            // place 3.
            NavigationButton way = place == 1
                ? choosing = new() { NavigateFrom = steps[1], NavigateTo = next, NavigateToAlternative = steps[3] }
                : new NavigationButton { NavigateFrom = steps[place], NavigateTo = next };
            SceneObject page = new(title, active: place == 0)
            {
                Anchored.Inside(20, 80, 20, 140), steps[place],
                new RoundedImage { Radius = 24, Shadow = Theme.Elevation("1") },
                Text(title, "Heading 1", RectNode.Fill(), null, HorizontalAlignment.Center, VerticalAlignment.Middle),
                Buttons.Primary("Next", static () => { }, Anchored.Bottom(Buttons.Height, 20, 20)).With(way),
            };
            // Has to agree with the active argument above, so that only the first page is visible
            // at the start.
            page.Fade(0.4f, 0.4f).ShownAtStart = place == 0;
            return page;
        }
    }

    /// <summary>
    /// The first step has no back icon, as there is nothing to go back to.
    /// </summary>
    private static NavigationUIConfiguration ConfigOf(int place) => new()
    {
        Title = Titles[place],
        LeftIcon = place == 0 ? null : static () => Icon("back", Anchored.Middle(24, 24), "text-primary"),
    };

    private static SceneObject Bar()
    {
        var title = Label(Titles[0], "Title 1", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        SceneObject left = Side(Anchored.Left(8, 44, 44)), right = Side(Anchored.Right(8, 44, 44));
        NavigationBar navigation = new() { LeftButton = left, RightButton = right, Title = title };
        // The button is added after the navigation bar is made, since its click goes to that
        // object, which in turn needs the left side.
        left.Add(new Button { Clicked = { navigation.OnLeftButtonTap } });
        SceneObject bar = new("Bar")
        {
            Anchored.Top(PageFrame.TitleHeight), new Group(), navigation, new SceneObject("Title") { title }, left, right,
        };
        navigation.Animator = bar.Fade(0.2f, 0.2f);
        // The bar is there from the start, unlike its two sides, which begin inactive.
        navigation.Animator.ShownAtStart = true;
        return bar;

        static SceneObject Side(RectNode place) => new("Side", active: false) { place, new Touchable() };
    }
}
