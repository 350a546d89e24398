/*
 * Shows one observable list of steps through two presenters side by side. Build binds the list in
 * a container and then injects the tree, which gives presenters and rows access to it. Buttons and
 * rows don't touch the views: they swap in a new list, and both sides update from that. EditedRow
 * finds its step by its place among its siblings, while Card shows its object's id, so that one
 * can see whether a card was kept.
 */
using Tamsil;
using Tamsil.DependencyInjection;
using Tamsil.Injection;
using Kit = Tirro.UI.Parts;

namespace Gallery;

/// <summary>A list that is shown twice. The left side edits it by index; on the right, each step keeps its card when it
/// moves.</summary>
public static class PresentersScene
{
    /// <summary>
    /// Steps are immutable and compare by value, so two with the same title and state are equal.
    /// </summary>
    private sealed record Step(string Title, bool IsDone = false);

    public static SceneObject Build()
    {
        MutableObservable<IEnumerable<Step>> plan =
            new([new("Tune"), new("Warm up"), new("New song"), new("Old song"), new("Listen")]);
        // The button's callback captures the counter, so added songs are named "Song 1", "Song 2"
        // and so on.
        var songs = 0;
        Container container = new();
        // The list has to be bound before Inject runs, because EditedRow resolves it there.
        container.BindCursor(plan);
        return container.Inject(new SceneObject("Presenters")
        {
            new Canvas { ReferenceSize = new(412, 892) }, PageFrame.Background(), PageFrame.TitleBar("A plan"),
            new BatchEffectMutator(),
            Side("Edited", 20, new DiVectorPresenter<Step> { ItemTemplate = EditedRow.Build }),
            Side("Presented", 216, new DiEnumerablePresenter<Step> { ItemTemplate = Card.Build }),
            Buttons.Primary(
                "Turn around", () => plan.Swap(static steps => [.. steps.Reverse()]),
                Anchored.Bottom(Buttons.Height, 92, 20)),
            Buttons.Secondary(
                "One more", () =>
                {
                    Step song = new($"Song {++songs}");
                    plan.Swap(steps => [song, .. steps]);
                },
                Anchored.Bottom(Buttons.Height, 24, 20)),
        });
    }

    /// <summary>
    /// The type parameters for entry and key let one method take both kinds of presenter.
    /// </summary>
    private static SceneObject Side<TEntry, TKey>(
        string title, float x, DiCollectionPresenter<IEnumerable<Step>, TEntry, TKey, Step> presenter)
        where TKey : notnull
    {
        // The container is given to the presenter, which fills it, and is also added to the tree
        // below, without which the items would not be shown.
        presenter.ItemContainer = new SceneObject("Items")
        {
            Anchored.Inside(0, 30, 0, 0), new VerticalGroup { Spacing = 8, ForceExpand = (true, false) },
        };
        return new SceneObject(title)
        {
            Anchored.TopLeft(x, 76, 176, 640), presenter, Kit.Text(title, "Caption 1", Anchored.Top(20)),
            presenter.ItemContainer,
        };
    }

    private static RoundedImage Ground() => new() { Radius = 12, Shadow = Theme.Elevation("1") };

    private sealed class EditedRow : DiViewModelComponent<Step>
    {
        private readonly TextLabel _title = Kit.Label("", "Body 2", vertical: VerticalAlignment.Middle);
        private IMutableObservable<IEnumerable<Step>>? _plan;

        public static SceneObject Build()
        {
            // The row is made first because the button callbacks call it.
            EditedRow row = new();
            return new("Row")
            {
                new LayoutElement { Preferred = new(-1, 52) }, Ground(), row,
                new SceneObject("Title") { Anchored.Inside(10, 0, 90, 0), row._title },
                Buttons.Icon("arrow-up", () => row.Move(-1), Anchored.Right(60, 28, 44), size: 18),
                Buttons.Icon("check", () => row.Swap(static step => step with { IsDone = !step.IsDone }),
                    Anchored.Right(32, 28, 44), size: 18),
                Buttons.Icon("close", row.Remove, Anchored.Right(4, 28, 44), size: 18),
            };
        }

        public override void Inject(Container container)
        {
            // The base class gets the container first; after that the row fetches the whole list,
            // which it needs to move or remove its step.
            base.Inject(container);
            _plan = container.ResolveMutableCursor<IEnumerable<Step>>();
        }

        protected override void ModelDidUpdate(Step newValue)
        {
            base.ModelDidUpdate(newValue);
            // A missing step gives an empty title.
            _title.Text = newValue?.Title ?? "";
        }

        private void Move(int by)
        {
            // The place is read before the swap, since a new list can change the row's index.
            var place = Object.Index;
            _plan?.Swap(steps =>
            {
                var moved = steps.ToList();
                var step = moved[place];
                moved.RemoveAt(place);
                // The index counts in the list after removal. Moving C up in A, B, C means
                // removing place 2 and inserting at 1, which gives A, C, B. At place 0 the Max
                // keeps the step first.
                moved.Insert(Math.Max(0, place + by), step);
                return moved;
            });
        }

        private void Remove()
        {
            var place = Object.Index;
            // Filtering by place and not by value leaves an equal step elsewhere in the list.
            _plan?.Swap(steps => [.. steps.Where((_, i) => i != place)]);
        }
    }

    private sealed class Card : DiViewModelComponent<Step>
    {
        private readonly TextLabel _title = Kit.Label("", "Title 2");
        private readonly Icon _tick = new() { Shape = Theme.Icon("check") };

        public static SceneObject Build()
        {
            Card card = new();
            var made = new SceneObject("Card")
            {
                new LayoutElement { Preferred = new(-1, 52) }, Ground(), card,
                new SceneObject("Title") { Anchored.TopLeft(12, 6, 130, 24), card._title },
                new SceneObject("Done") { Anchored.Right(10, 20, 20), card._tick },
            };
            // The id can only be read once the object exists, so this text is added last. It is
            // written once, so it stays with the object when the step changes.
            return made.With(Kit.Text($"Object {made.Id}", "Caption 2", Anchored.TopLeft(12, 30, 130, 16)));
        }

        protected override void ModelDidUpdate(Step newValue)
        {
            base.ModelDidUpdate(newValue);
            _title.Text = newValue.Title;
            // An open step keeps its tick but in a clear colour, so nothing has to be added or
            // removed.
            _tick.Colour = newValue.IsDone ? Theme.Colour("icon-success") : Colour.Clear;
        }
    }
}
