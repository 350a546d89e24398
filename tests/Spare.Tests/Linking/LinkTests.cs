/*
 * Checks how ReactiveLinkedBehaviour connects the fields of a source, Facade, with those of its
 * Target, Content. The constructor shows both unlinked and registers listeners that write to a
 * shared event list. Each test then sets Target, changes values on either side and compares the
 * list, whose order is part of what is checked.
 */
namespace Spare.Tests;

public sealed class LinkTests : StageTest
{
    private sealed class Facade : ReactiveLinkedBehaviour<int>
    {
        [LinkedField] public readonly LinkedProperty<string> Title = new();
        [LinkedField] public readonly LinkedState<int> Level = new();
        [LinkedField] public readonly SceneEvent<string, object?> Tapped = new();
        [LinkedField] public List<int> Songs = [1, 2];
        /// <summary>
        /// Has no counterpart in Content, so linking must cope with a field that exists on one side
        /// only.
        /// </summary>
        [LinkedField] public int OnlyHere = 3;
    }

    private sealed class Content : ReactiveLinkedBehaviour<int>
    {
        [LinkedField] public readonly LinkedProperty<string> Title = new();
        [LinkedField] public readonly LinkedState<int> Level = new();
        [LinkedField] public readonly SceneEvent<string, object?> Tapped = new();
        /// <summary>
        /// Starts as a separate empty list, so that the later identity check proves the source's
        /// list has replaced it.
        /// </summary>
        [LinkedField] public List<int> Songs = [];
        public int Linked { get; private set; }

        /// <summary>
        /// Counts the links, which shows whether assigning the same target twice links twice.
        /// </summary>
        public override void OnSourceLinked() => Linked++;
    }

    private readonly Facade _facade = new();
    private readonly Content _content = new();
    private readonly List<string> _events = [];

    public LinkTests()
    {
        Show(new SceneObject("Facade") { _facade }, new SceneObject("Content") { _content });
        _facade.Model = new Observable<int>(9);
        _content.Title.OnValueChanged += title => _events.Add($"title {title}");
        _content.Level.OnValueChanged += level => _events.Add($"level {level}");
        _facade.Tapped.AddListener((name, item) => _events.Add($"tapped {name} {item}"));
    }

    [Fact]
    public void SharesOnlyLinkedFields()
    {
        _facade.Level.OnValueChanged += level => _events.Add($"source level {level}");
        _facade.Target = _content;
        // The repeated assignment has no effect: Linked stays at 1 and "level 0" is recorded once.
        _facade.Target = _content;
        _content.Title.Value = "Songs";
        _facade.Level.Value = 2;
        _content.Tapped.Raise("row", 5);
        // Linking reports the current level, 0, but no title, as none is set. For the new level
        // the target's listener runs before the source's, although the latter was added before the
        // link.
        Assert.Equal(["level 0", "title Songs", "level 2", "source level 2", "tapped row 5"], _events);
        Assert.Equal("Songs", _facade.Title.Value);
        // A LinkedProperty can be written from the target, as the title shows, but a LinkedState
        // only from the source.
        Assert.Throws<InvalidOperationException>(() => _content.Level.Value = 7);
        Assert.Same(_facade.Songs, _content.Songs);
        Assert.Equal((9, 1), (_content.Model?.Value, _content.Linked));
    }

    [Fact]
    public void UnlinkedFieldsKeepTheirValues()
    {
        _facade.Target = _content;
        _facade.Title.Value = "Songs";
        _facade.Level.Value = 2;
        _facade.Target = null;
        // Drops the events caused by linking and by the first values, so that anything recorded
        // later must have crossed the removed link.
        _events.Clear();
        _facade.Title.Value = "Lessons";
        _facade.Level.Value = 3;
        _content.Tapped.Raise("row", 5);
        Assert.Empty(_events);
        Assert.Equal(("Songs", 2), (_content.Title.Value, _content.Level.Value));
        // The target's level stays read-only after unlinking.
        Assert.Throws<InvalidOperationException>(() => _content.Level.Value = 7);
    }
}
