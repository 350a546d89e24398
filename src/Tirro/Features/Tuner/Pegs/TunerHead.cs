/*
 * Draws the head of the ukulele from fixed coordinates and keeps a peg for each string, which
 * callers can name, select, mark as tuned or listen to. The constructor builds the wood, neck, nut
 * and shafts, then the pegs, and lastly arranges the strings for the right hand. A string keeps
 * its index whichever hand is set; only its peg and its line move.
 */
using Tirro.UI;

namespace Tirro.Tuner;

/// <summary>The head of the ukulele, with a peg for each string.</summary>
internal sealed class TunerHead
{
    /// <summary>
    /// Opposite entries of the table of strings mirror each other about the middle of this width:
    /// the pegs at 80 and 332 add up to 412. Thus swapped strings still meet the posts and shafts,
    /// which stay where they were built.
    /// </summary>
    public static readonly Vector2 Size = new(412, 330);

    private const float PegSize = 64;
    private const float PostSize = 22;
    /// <summary>
    /// Equals the height of the wood, whose shape and area repeat 233 as a literal and have to
    /// change with it.
    /// </summary>
    private const float NutTop = 233;
    private const float NutHeight = 13;

    /// <summary>For each string the middle of its peg, the post that it is wound on, and its x-coordinate at the
    /// nut.</summary>
    private static readonly (Vector2 Peg, Vector2 Post, float Nut)[] Strings =
    [
        (new(80, 159), new(170, 159), 178), (new(82, 71), new(172, 71), 196), (new(330, 71), new(240, 71), 216),
        (new(332, 159), new(242, 159), 234),
    ];

    private static readonly OutlineShape Wood = new(
        "M0 34 C0 14 8 7 30 8 C48 11 54 0 68 0 C82 0 88 11 106 8 C128 7 136 14 136 34 L128 188" +
        " C122 208 108 212 108 233 L28 233 C28 212 14 208 8 188 Z",
        136, 233);

    public TunerHead()
    {
        Object = new SceneObject("Head")
        {
            Anchored.Middle(Size.X, Size.Y),
            new SceneObject("Wood")
            {
                Anchored.TopLeft(138, 0, 136, 233),
                new Outline { Shape = Wood, Gradient = DarkWoodGradient(), IsHitTestVisible = false },
            },
            // The neck continues below the screen's edge.
            new SceneObject("Neck")
            {
                Anchored.TopLeft(166, NutTop, 80, 300),
                new RoundedImage { Colour = Theme.Colour("fretboard"), IsHitTestVisible = false },
            },
            new SceneObject("Nut")
            {
                Anchored.TopLeft(164, NutTop, 84, NutHeight),
                new RoundedImage { Radius = 2, Colour = Theme.Colour("yellow/50"), IsHitTestVisible = false },
            },
        };
        for (var i = 0; i < Strings.Length; i++)
            Object.With(BuildShaft(i));
        // BuildPeg adds to Object, and ArrangeStrings loops over Pegs, so Object has to be set
        // before this step and the arranging has to follow it.
        Pegs = [.. Strings.Select((_, i) => BuildPeg(i))];
        Object.Add(new SceneObject("All pegs") { PegArea });
        ArrangeStrings(leftHand: false);
    }

    public SceneObject Object { get; }

    public IReadOnlyList<TunerPeg> Pegs { get; }

    /// <summary>
    /// Encloses the pegs in either arrangement. They reach from 48 to 364 across and from 39 to 191
    /// down, which leaves 14 at the sides and 15 above and below.
    /// </summary>
    public RectNode PegArea { get; } = Anchored.TopLeft(34, 24, 344, 182);

    /// <summary>Calls back with the index of the string whose peg the learner presses.</summary>
    public void ListenToPegs(Action<int> pegPressed)
    {
        for (var i = 0; i < Pegs.Count; i++)
        {
            // The loop has a single i, which the callbacks would share: after the loop each would
            // report 4.
            var index = i;
            Pegs[i].Toggle.Changed.AddListener(_ => pegPressed(index));
        }
    }

    /// <summary>Orders the strings for a right-handed or a left-handed learner.</summary>
    public void ArrangeStrings(bool leftHand)
    {
        for (var i = 0; i < Pegs.Count; i++)
        {
            // Left-handed, string 0 takes entry 3, with its peg at (332, 159). Right-handed it
            // takes entry 0, and its peg's corner lands at (80 - 32, 32 - 159) = (48, -127).
            var (pegCentre, post, nutX) = Strings[leftHand ? Pegs.Count - 1 - i : i];
            // The points count down from the top of the head; positions and lines count up.
            Pegs[i].Object.Rect.Position = new(pegCentre.X - PegSize / 2, PegSize / 2 - pegCentre.Y);
            // From the post over the nut and straight down. String 0 runs through (170, 171),
            // (178, 97) and (178, -200), which is 530 below the top, just short of the neck's end
            // at 533.
            Pegs[i].StringLine.Points = [new(post.X, Size.Y - post.Y), new(nutX, Size.Y - NutTop), new(nutX, -200)];
        }
    }

    /// <summary>
    /// Needs a name for each peg, in the order of the strings. Capitals come before the markup, so
    /// that the tags stay in lower case: "c#" becomes
    /// "C&lt;b&gt;&lt;sup&gt;#&lt;/sup&gt;&lt;/b&gt;".
    /// </summary>
    public void ShowNames(IReadOnlyList<string> names)
    {
        for (var i = 0; i < Pegs.Count; i++)
            Pegs[i].Label.Text = names[i].ToUpperInvariant().Replace("#", "<b><sup>#</sup></b>");
    }

    /// <summary>Highlights the peg of a string. With a hint, its glow also pulsates.</summary>
    public void Select(int selected, bool withHint)
    {
        // An index that no peg has, such as -1, leaves them all unselected.
        for (var i = 0; i < Pegs.Count; i++)
        {
            Pegs[i].Toggle.SetWithoutEvent(i == selected);
            Pegs[i].Select(i == selected, withHint);
        }
    }

    /// <summary>
    /// Takes the indices of all tuned strings, not just new ones, since every peg is updated.
    /// </summary>
    public void ShowTuned(IReadOnlyCollection<int> tuned)
    {
        for (var i = 0; i < Pegs.Count; i++)
            Pegs[i].ShowTuned(tuned.Contains(i));
    }

    /// <summary>Returns the lower half of the wood's gradient, which is darker than the body.</summary>
    private static Gradient DarkWoodGradient()
    {
        var wood = Theme.Gradient("tonewood");
        var (light, dark) = (wood.Stops[0].Colour, wood.Stops[^1].Colour);
        // Blends only the first and last stops: channels of 200 and 100 give 160 at the start and
        // 105 at the end.
        return new(wood.Angle, [new(0, Colour.Lerp(light, dark, 0.4f)), new(1, Colour.Lerp(light, dark, 0.95f))]);
    }

    private static SceneObject BuildShaft(int index)
    {
        var (peg, post, _) = Strings[index];
        // The right-hand pegs lie beyond their posts, so the ends are sorted to keep the width
        // positive: 330 and 240 give a left of 240 and a width of 90.
        var (left, right) = (Math.Min(peg.X, post.X), Math.Max(peg.X, post.X));
        return new("Shaft")
        {
            Anchored.TopLeft(left, peg.Y - 5, right - left, 10),
            new RoundedImage { Colour = Theme.Colour("grey/300"), IsHitTestVisible = false },
        };
    }

    /// <summary>
    /// Adds the string, post and peg to Object as well as returning the peg. The line has no points
    /// and the peg stands at the corner until ArrangeStrings places them.
    /// </summary>
    private TunerPeg BuildPeg(int index)
    {
        var post = Strings[index].Post;
        Line line = new() { Thickness = 2, IsHitTestVisible = false };
        Object.Add(new SceneObject("String") { RectNode.Fill(), line });
        Object.Add(new SceneObject("Post")
        {
            Anchored.TopLeft(post.X - PostSize / 2, post.Y - PostSize / 2, PostSize, PostSize),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule,
                Border = 3, BorderColour = Theme.Colour("grey/400"), IsHitTestVisible = false,
            },
        });
        RoundedImage background = new() { Radius = CornerRadius.Capsule, Shadow = Theme.Elevation("2") };
        var label = Parts.Label("", "Heading 2", null, HorizontalAlignment.Center, VerticalAlignment.Middle);
        SceneObject glow = new("Chosen")
        {
            RectNode.Fill(-6),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule, Colour = Theme.Colour("blue/100"), IsHitTestVisible = false,
            },
        };
        SceneObject check = new("Done")
        {
            Anchored.Middle(26, 26, 24, 24),
            new RoundedImage
            {
                Radius = CornerRadius.Capsule,
                Colour = Theme.Colour("icon-success"), Border = 2, BorderColour = Colour.White,
                IsHitTestVisible = false,
            },
            Parts.Icon("check", Anchored.Middle(16, 16), "white/default"),
        };
        Toggle toggle = new();
        TuneIndicatorHelper hint = new()
        {
            Type = TuneIndicatorHelper.HelperType.Scaler, Speed = 0.6f, Enabled = false,
        };
        TunerPeg peg = new()
        {
            Toggle = toggle, Label = label, Background = background, CheckMark = check, SelectionGlow = glow,
            StringLine = line, Hint = hint,
        };
        Object.Add(new SceneObject($"Peg {index + 1}")
        {
            Anchored.TopLeft(0, 0, PegSize, PegSize), new Touchable(), toggle,
            new FocusRing(), peg,
            glow, new SceneObject("Ground") { RectNode.Fill(), background },
            new SceneObject("Name") { RectNode.Fill(), label }, check,
        });
        // The hint scales the object that it belongs to, so here the glow swells to 1.2 and back
        // while the peg keeps its size.
        glow.Add(hint);
        return peg;
    }
}
