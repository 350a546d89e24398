/*
 * Connects two latches to an AND and an OR gate, a counter to an analytics generator, and a switch
 * to an expanding rectangle, with rows that show the results. Build makes the parts and wires
 * their events first, then puts them into the tree. The switches write the latches' State, whose
 * events drive the gates, and the gates write their labels.
 */
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;

namespace Gallery;

/// <summary>The parts that connect components: latches, gates, a counter, an expanding rectangle and analytics
/// events.</summary>
public static class WiringScene
{
    public static SceneObject Build()
    {
        LogicLatch tuned = new(), warm = new();
        // These first texts stand until a gate, the counter or the generator raises its event.
        var (both, either, count, told) = (Rows.Value("no"), Rows.Value("no"), Rows.Value(), Rows.Value("nothing yet"));
        LogicAnd and = new() { OnHigh = { Say(both, "yes") }, OnLow = { Say(both, "no") } };
        LogicOr or = new() { OnHigh = { Say(either, "yes") }, OnLow = { Say(either, "no") } };
        // Every latch feeds both gates, which makes four pairs of connections, so one switch can
        // change both labels.
        foreach (var latch in new[] { tuned, warm })
        {
            foreach (var gate in new LogicCombinator[] { and, or })
            {
                latch.OnHigh.Add(gate.SetHigh);
                latch.OnLow.Add(gate.SetLow);
            }
        }

        SimpleAnalyticsEventGenerator reports = new() { OnSendEvent = { sent => told.Text = Describe(sent) } };
        // Each update writes the number and triggers the generator, whose event fills told.
        LogicCounter counter = new()
        {
            OnCounterUpdate = { value => count.Text = $"{value}", reports.Trigger },
            OnCounterIsPositive = { () => count.Colour = Theme.Colour("text-primary") },
            OnCounterIsNotPositive = { () => count.Colour = Theme.Colour("accent1") },
        };
        RectExpander wider = new() { Extend = new(24, 0, 24, 0), Enabled = false };
        ProceduralImageHolder colour = new();
        return new("Wiring")
        {
            new Canvas(), PageFrame.Background(), PageFrame.TitleBar("Wiring"), tuned, warm, and, or, counter, reports,
            PageFrame.Column(PageFrame.TitleHeight, 24, 14,
                Rows.Card("Latches",
                    Rows.Switch("ukulele", "Tuned", () => tuned.State, on => tuned.State = on),
                    Rows.Switch("flame", "Warmed up", () => warm.State, on => warm.State = on),
                    Rows.ReadOnly("check", "Both", both), Rows.ReadOnly("check", "At least one", either)),
                Rows.Card("Counter", Rows.ReadOnly("plus", "Count", count), Rows.ReadOnly("share", "Reported", told)),
                Buttons.Primary("One more", () => counter.Add(1)), Buttons.Secondary("One less", () => counter.Add(-1)),
                Rows.Card("Size", Rows.Switch("edit", "Wider", () => wider.Enabled, on =>
                {
                    wider.Enabled = on;
                    // Off brings back the colour the image is built with.
                    colour.SetColor(Theme.Colour(on ? "accent1" : "blue/300"));
                })),
                new SceneObject("Room")
                {
                    new LayoutElement { Preferred = new(-1, 60) },
                    new SceneObject("Grows")
                    {
                        Anchored.Middle(200, 50), wider, colour,
                        new RoundedImage { Radius = 16, Colour = Theme.Colour("blue/300") },
                    },
                }),
        };
    }

    /// <summary>
    /// The events hand over a number that the label doesn't need, so it is dropped.
    /// </summary>
    private static Action<int> Say(TextLabel label, string text) => _ => label.Text = text;

    /// <summary>
    /// An event without a value gives an empty text.
    /// </summary>
    private static string Describe(ITypedEvent sent) => $"{(sent as IValueEvent)?.GetValue()}";
}
