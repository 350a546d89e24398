/*
 * Shows 5,000 numbers as coloured items and changes the list to make the presenter work. Build
 * puts a new observable into the static field and binds it to the container that injects the page.
 * The change methods then assign a new list to its Value, so a page must be built first, and only
 * the page built last follows them.
 */
using Tamsil.DependencyInjection;
using Tamsil.Injection;

namespace Figures;

/// <summary>5,000 children of a presenter, all of which change in every frame.</summary>
internal static class PresentedItems
{
    private const int Count = 5000;

    private static Observable<IEnumerable<int>> _numbers = new([]);

    /// <summary>The presenter updates the child at each index.</summary>
    public static SceneObject BuildByIndex() => Build(new DiVectorPresenter<int> { ItemTemplate = Item.Build });

    /// <summary>The presenter moves the child of each number.</summary>
    public static SceneObject BuildByKey() => Build(new DiEnumerablePresenter<int> { ItemTemplate = Item.Build });

    /// <summary>
    /// The spread copies the numbers at once; a lazy Reverse would wrap the previous one again in
    /// each frame.
    /// </summary>
    public static void Reverse(Stage stage) => _numbers.Value = [.. _numbers.Value.Reverse()];

    public static void MoveLast(Stage stage) => _numbers.Value = [_numbers.Value.Last(), .. _numbers.Value.SkipLast(1)];

    /// <summary>
    /// Gives each item a number that is not in the present list: 0 to 4999 become 5000 to 9999, so
    /// no key recurs.
    /// </summary>
    public static void Replace(Stage stage) => _numbers.Value = [.. _numbers.Value.Select(static n => n + Count)];

    private static SceneObject Build<TEntry, TKey>(DiCollectionPresenter<IEnumerable<int>, TEntry, TKey, int> presenter)
        where TKey : notnull
    {
        _numbers = new([.. Enumerable.Range(0, Count)]);
        Container container = new();
        container.BindCursor(_numbers);
        presenter.ItemContainer = new("Items") { RectNode.Fill(), new GridGroup { CellSize = new(4) } };
        return container.Inject(new("Page") { new Canvas(), presenter, presenter.ItemContainer });
    }

    private sealed class Item : DiViewModelComponent<int>
    {
        private readonly Image _image = new();

        public static SceneObject Build()
        {
            Item item = new();
            return new("Item") { item, item._image };
        }

        protected override void ModelDidUpdate(int newValue)
        {
            base.ModelDidUpdate(newValue);
            // The remainder keeps the hue below 1, and Replace does not change it: 5001 gets the
            // same 0.0002 as 1.
            _image.Colour = Colour.FromHsv(newValue % Count / (float)Count, 0.6f, 1);
        }
    }
}
