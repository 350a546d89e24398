/*
 * Tests presenters that keep a container's children in step with an observable collection, in both
 * directions. Present binds the collection, injects the presenter and shows it; a test then
 * assigns a new collection or sets a value through a child. Item names its object after its value,
 * so the visible state can be read as a line of names. The presenters differ in how they match
 * children to entries: by value, by position or by key.
 */
using Tamsil.DependencyInjection;
using Tamsil.Injection;

namespace Spare.Tests;

public sealed class PresenterTests : StageTest
{
    private readonly SceneObject _items = new("Items");

    /// <summary>
    /// Skips inactive children, because a presenter may keep unused ones in the container.
    /// </summary>
    private string Shown => string.Join(" ", _items.Children.Where(c => c.Active).Select(c => c.Name));

    [Fact]
    public void MovesChildrenWithTheirValues()
    {
        Observable<IEnumerable<string>> words = new(["a", "b", "c"]);
        Present(words, new DiEnumerablePresenter<string> { ItemTemplate = Item<string>.Build });
        var before = _items.Children.ToDictionary(c => c.Name);

        words.Value = ["c", "d", "a"];

        Assert.Equal("c d a", Shown);
        // The objects for c and a are moved, not rebuilt, so state held in them survives a
        // reordering.
        Assert.Equal((before["c"], before["a"]), (_items.Children[0], _items.Children[2]));
        // A null collection counts as empty.
        words.Value = null!;
        Assert.Equal("", Shown);
    }

    [Fact]
    public void AChildCanChangeItsValue()
    {
        Observable<IEnumerable<string>> words = new(["a", "b", "a"]);
        Present(words, new DiEnumerablePresenter<string> { ItemTemplate = Item<string>.Build });
        // Equal values share one child, which stands where the last of them is: a, b, a shows as b
        // a.
        Assert.Equal("b a", Shown);

        _items.Children[1].Get<Item<string>>()!.SetValue("x");

        // The shared child writes its new value to both places where the old one stood.
        Assert.Equal(["x", "b", "x"], words.Value);
        Assert.Equal("b x", Shown);
    }

    [Fact]
    public void AVectorPresenterKeepsItsChildren()
    {
        Observable<IEnumerable<string>> words = new(["a", "b"]);
        Present(words, new DiVectorPresenter<string> { ItemTemplate = Item<string>.Build });
        var before = _items.Children.ToArray();

        words.Value = ["b", "c", "d"];
        Assert.Equal("b c d", Shown);
        // Children belong to positions here, so the first two stay and take the values b and c,
        // although b was shown by the second child before.
        Assert.Equal(before, _items.Children.Take(2));

        var same = words.Value;
        var last = _items.Children[2].Get<Item<string>>()!;
        // Setting the value a child already has must not replace the collection, as that would
        // notify its observers for nothing.
        last.SetValue("d");
        Assert.Same(same, words.Value);
        last.SetValue("e");
        Assert.Equal(["b", "c", "e"], words.Value);
        Assert.Equal("b c e", Shown);
    }

    [Fact]
    public void RemovesAPairWithoutAValue()
    {
        Observable<IAssocable<string, string?>> map =
            new(new PersistentTrie<string, string?>().Assoc("C", "major").Assoc("a", "minor"));
        Present(map, new DiAssociativePresenter<string, string?>
        {
            ItemTemplate = Item<KeyValuePair<string, string?>>.Build,
        });

        // The name comes from the text form of the pair. The child is looked up once, because its
        // name changes with its value.
        var minor = _items.Children.Single(c => c.Name == "[a, minor]").Get<Item<KeyValuePair<string, string?>>>()!;
        // The child stays bound to its key: the key in the new pair is ignored and "sad" is stored
        // under a.
        minor.SetValue(new("ignored", "sad"));
        Assert.Equal("sad", map.Value["a"]);
        // A null value removes the pair from the map, and its child with it.
        minor.SetValue(new("a", null));

        Assert.Equal("[C, major]", Shown);
    }

    [Fact]
    public void ReusesTheChildOfAKey()
    {
        Observable<IEnumerable<string>> words = new(["a", "b"]);
        var changes = 0;
        Present(words, new DiEnumerablePresenter<string>
        {
            ItemTemplate = Item<string>.Build, DeactivateAndReuseObjects = true,
            OnChildrenChanged = { () => changes++ },
        });
        var a = _items.Children[0];

        words.Value = ["b"];
        // With reuse switched on, the child of a dropped key stays in the container, inactive,
        // until that key returns.
        Assert.Equal(("b", false), (Shown, a.Active));
        words.Value = ["b", "a"];

        Assert.Equal("b a", Shown);
        Assert.Same(a, _items.Children[1]);
        // The first presentation counts as well, followed by the two assignments.
        Assert.Equal(3, changes);
    }

    [Fact]
    public void NotifiesChildrenOnceAllAreInPlace()
    {
        Observable<IEnumerable<string>> words = new(["a"]);
        Present(words, new DiVectorPresenter<string> { ItemTemplate = Item<string>.Build });
        var countThen = 0;
        // The listener sits on the first child, which is updated in place. Had it been told before
        // the others were created, it would count fewer than three.
        _items.Children[0].Get<Item<string>>()!.ValueChanged.AddListener(_ => countThen = _items.Children.Count);

        words.Value = ["b", "c", "d"];

        Assert.Equal(3, countThen);
    }

    [Fact]
    public void ResolvesTheItemFactory()
    {
        Observable<IEnumerable<string>> words = new(["a"]);
        Container container = new();
        container.BindCursor(words);
        // With neither a template nor a bound factory, the presenter already fails during
        // injection.
        Assert.Throws<InvalidOperationException>(
            () => container.Inject(new("None") { new DiVectorPresenter<string>() }));

        // Supplies both the template and the container, which Present sets as properties instead.
        DiVectorPresenter<string>.BindItemFactory(container, Item<string>.Build, _items);
        Show(container.Inject(new("Presenter") { new DiVectorPresenter<string>(), _items }));

        Assert.Equal("a", Shown);
        // A child made this way shows its value but refuses to change it.
        Assert.Throws<InvalidOperationException>(() => _items.Children[0].Get<Item<string>>()!.SetValue("b"));
    }

    private void Present<TCollection, TEntry, TKey, TItem>(
        Observable<TCollection> model, DiCollectionPresenter<TCollection, TEntry, TKey, TItem> presenter)
        where TKey : notnull
    {
        Container container = new();
        container.BindCursor(model);
        presenter.ItemContainer = _items;
        // The item container is part of the injected tree, so the children created in it reach the
        // stage too.
        Show(container.Inject(new("Presenter") { presenter, _items }));
    }

    private sealed class Item<T> : DiViewModelComponent<T>
    {
        public static SceneObject Build() => new("Item") { new Item<T>() };

        protected override void ModelDidUpdate(T newValue)
        {
            // Shown and the lookups by name depend on this. A null value gives an empty name.
            Object.Name = $"{newValue}";
            base.ModelDidUpdate(newValue);
        }
    }
}
