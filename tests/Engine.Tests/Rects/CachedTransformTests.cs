/*
 * Compares cached rect transforms and incremental layout with results worked out from scratch,
 * under seeded random changes. The transform test grows a random tree below Page, alters it
 * through Change or SetParent, and checks one rect per change against the recursive Calculate. The
 * layout test builds nested groups with CreateGroup, alters elements with ChangeElement, and
 * compares Corners after a normal step with Corners after the groups were invalidated. The order
 * of the random draws is part of each scenario, so an added or moved draw changes what a seed
 * tests.
 */
namespace Engine.Tests;

/// <summary>Sizes and positions are cached, and only invalidated groups are arranged. After random changes, the result
/// has to equal a complete calculation.</summary>
public sealed class CachedTransformTests : StageTest
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void CachedTransformsMatchAFullCalculation(int seed)
    {
        Random random = new(seed);
        Show();
        List<SceneObject> all = [Page];
        for (var i = 0; i < 40; i++)
        {
            SceneObject made = new($"{i}") { new RectNode { SizeDelta = RandomVector(random, 100) } };
            all[random.Next(all.Count)].Add(made);
            all.Add(made);
        }

        for (var change = 0; change < 600; change++)
        {
            // Index 0 is Page, which is not altered itself but can still be drawn as the new
            // parent below.
            var target = all[random.Next(1, all.Count)];
            Change(target, random);
            var parent = all[random.Next(all.Count)];
            // A parent that is the target or lies below it would close a loop in the tree, and
            // Calculate would never reach a root.
            if (random.Next(5) == 0 && parent != target && !parent.IsBelow(target))
                target.SetParent(parent);
            // One rect is read per change, so the others may hold caches that are several changes
            // old. A missed invalidation shows when such a rect is drawn later.
            var asked = all[random.Next(1, all.Count)].Rect;
            var (size, world) = Calculate(asked.Object);
            AssertNear(size, asked.Size);
            AssertNear(world.Translation, asked.ToWorld.Translation);
            // Matching translations would hide a wrong rotation or scale, so a second point is
            // mapped as well.
            AssertNear(Vector2.Transform(Vector2.One, world), Vector2.Transform(Vector2.One, asked.ToWorld));
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void IncrementalLayoutMatchesAFullOne(int seed)
    {
        Random random = new(seed);
        var groups = CreateGroup(random, 3);
        groups.Rect.SetInset(Edge.Left, 10, 380);
        groups.Rect.SetInset(Edge.Top, 10, 600);
        Show(groups);
        for (var round = 0; round < 60; round++)
        {
            // Inactive elements are included so that one switched off in an earlier round can be
            // switched on again.
            var all = groups.GetAllBelow<LayoutElement>(withInactive: true);
            for (var i = random.Next(1, 4); i > 0; i--)
                ChangeElement(all[random.Next(all.Count)], random);
            Host.Step();
            var found = Corners(groups);
            // Nothing but the invalidation happens between the two snapshots, so a difference
            // means that the first step skipped a group that needed arranging.
            foreach (var group in groups.GetAllBelow<LayoutGroup>())
                Host.Stage.Layout.InvalidateSize(group.Object);
            Host.Step();
            Assert.Equal(Corners(groups), found);
        }

        Assert.DoesNotContain(Host.Log, l => l.Level == LogLevel.Warning);
    }

    private static void Change(SceneObject target, Random random)
    {
        var rect = target.Rect;
        switch (random.Next(8))
        {
            case 0: rect.Position = RandomVector(random, 50); break;
            case 1: rect.SizeDelta = RandomVector(random, 100); break;
            case 2: rect.AnchorMax = RandomVector(random, 1); break;
            case 3: rect.AnchorMin = RandomVector(random, 0.5f); break;
            case 4: rect.Pivot = RandomVector(random, 1); break;
            case 5: rect.Rotation = random.Next(-2, 3) * 30; break;
            case 6: rect.Scale = new Vector2(0.8f) + RandomVector(random, 0.4f); break;
            default: rect.SetInset((Edge)random.Next(4), random.Next(20), random.Next(100)); break;
        }
    }

    /// <summary>Calculates the size and the position without any cache.</summary>
    private static (Vector2 Size, Matrix3x2 World) Calculate(SceneObject target)
    {
        var rect = target.Rect;
        if (target.Parent is not { } parent)
            return (rect.Size, rect.ToWorld);
        var (outer, world) = Calculate(parent);
        // With an outer width of 200, anchors 0 and 0.5 and a SizeDelta of 10, the width is 200 *
        // 0.5 + 10 = 110.
        var size = outer * (rect.AnchorMax - rect.AnchorMin) + rect.SizeDelta;
        // The pivot picks the point between the anchors from which Position counts. For anchors 0
        // and 0.5, pivot 0 gives 0 and pivot 1 gives 0.5; with an outer width of 200 and a parent
        // pivot of 0.5, place is then -100 or 0, plus Position.
        var reference = rect.AnchorMin * (Vector2.One - rect.Pivot) + rect.AnchorMax * rect.Pivot;
        var place = outer * (reference - parent.Rect.Pivot) + rect.Position;
        // The left matrix applies first: scale, rotation, offset, then the parent's world matrix.
        return (size, Matrix3x2.CreateScale(rect.Scale) * Matrix3x2.CreateRotation(rect.Rotation * MathF.PI / 180) *
            Matrix3x2.CreateTranslation(place) * world);
    }

    private static SceneObject CreateGroup(Random random, int depth)
    {
        Vector2 size = new(random.Next(10, 60));
        SceneObject made =
            new($"{depth}") { new RectNode { SizeDelta = size }, new LayoutElement { Preferred = size } };
        if (depth == 0)
            return made;
        made.Add(random.Next(3) switch
        {
            0 => new HorizontalGroup { Spacing = 3, ForceExpand = (random.Next(2) == 0, true) },
            1 => new VerticalGroup { Padding = new(4), ControlSize = (true, random.Next(2) == 0) },
            _ => new GridGroup { CellSize = new(30, 20), Spacing = new(2) },
        });
        // Replaces the random size from above, which leaves keep. ChangeElement may still give a
        // group a fixed preferred size later.
        made.Get<LayoutElement>()!.Preferred = new(-1);
        if (random.Next(3) == 0)
            made.Add(new SizeToContent { Vertical = Fit.Preferred });
        for (var i = random.Next(2, 5); i > 0; i--)
            made.Add(CreateGroup(random, depth - 1));
        return made;
    }

    private static void ChangeElement(LayoutElement element, Random random)
    {
        switch (random.Next(6))
        {
            case 0: element.Object.Active = !element.Object.Active; break;
            case 1: element.Ignored = !element.Ignored; break;
            case 2: element.Object.MoveToFront(); break;
            case 3: element.Min = new(random.Next(30)); break;
            case 4: element.Flexible = new(random.Next(-1, 2)); break;
            default: element.Preferred = new(random.Next(10, 60)); break;
        }
    }

    private static List<(string, Vector2, Vector2)> Corners(SceneObject target) =>
    [
        .. from rect in target.GetAllBelow<RectNode>()
        let corners = rect.WorldCorners()
        select (rect.Object.Path, Round(corners[0]), Round(corners[2])),
    ];

    /// <summary>
    /// Snaps to steps of 0.05 so that tiny float differences rarely break the exact comparison:
    /// 12.34 becomes 246.8, 247 and then 12.35.
    /// </summary>
    private static Vector2 Round(Vector2 place) => Vector2.Round(place * 20) / 20;

    private static Vector2 RandomVector(Random random, float most) =>
        new Vector2(random.NextSingle(), random.NextSingle()) * most;

    /// <summary>
    /// The tolerance grows with the distance, as float errors do: 0.01 at the origin, 0.06 for a
    /// length of 500.
    /// </summary>
    private static void AssertNear(Vector2 expected, Vector2 actual) =>
        Assert.True((expected - actual).Length() < 0.01f + expected.Length() * 1e-4f, $"{expected} {actual}");
}
