/*
 * Lets a scroller and an animator move rows by a transport that the tests set by hand, and
 * compares the visible rows as text. A row's number is its name while it is active, and an empty
 * name hides it from that text.
 */
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Four rows, of which the first begins a measure before the song. Their state goes from 0 to 3: arriving,
/// waiting, playing and leaving.</summary>
public sealed class ScrollingRowsTests : StageTest
{
    private readonly PlaybackAnimator _animator = new();
    private readonly ManualTransport _song = new();

    public ScrollingRowsTests()
    {
        SceneObject container = new("Rows") { new RectNode(), _animator };
        ScrollingPlaybackAnimation<ScrollingPlaybackSection> scroller = new(container, static () => new(0, 1, 2, 3))
        {
            CreateItem = static () => new(new("Row") { new RectNode(), new Group() }),
            ActivateItem = static (i, row) => row.Object.Name = $"{i}",
            DeactivateItem = static (_, row) => row.Object.Name = "",
            Transport = _song,
        };
        Show(container);
        _animator.Transport = _song;
        // The rows begin at -1, 0, 1 and 2.
        _animator.SetStates(scroller.States(4, static i => i - 1));
    }

    /// <summary>The visible rows, as "row@position/alpha".</summary>
    private string Rows => string.Join(' ', _animator.Object.Children.Where(static row => row.Name.Length > 0)
        .OrderBy(static row => row.Name)
        .Select(static row => FormattableString.Invariant(
            $"{row.Name}@{row.Rect.LocalPosition.Y}/{row.Get<Group>()!.Alpha}")));

    [Fact]
    public void RowsMoveBetweenWaitingPlayingAndLeaving()
    {
        // At the start each row is halfway between two states. Y equals the state, and alpha is 0,
        // 0.5, 1 and 0 for the states 0 to 3, so row 1 at 1.5 has an alpha of 0.75.
        Assert.Equal("0@2.5/0.5 1@1.5/0.75 2@0.5/0.25", Rows);
        _song.Transporting = true;
        _song.OnDidBeginTransport?.Invoke();
        foreach (var (position, rows) in new[]
        {
            (0.5f, "1@2/1 2@1/0.5"), (1.4f, "2@2/1 3@1/0.5"), (2.2f, "3@2/1"), (2.6f, ""),
        })
        {
            // Several positions may be skipped at once.
            _song.Position = position;
            Host.Step(4);
            Assert.Equal(rows, Rows);
        }
    }

    [Fact]
    public void AJumpShowsTheRowsOfTheNewPosition()
    {
        foreach (var (position, rows) in new[] { (1.5f, "2@2/1 3@1/0.5"), (-0.5f, "0@2/1 1@1/0.5"), (9, "") })
        {
            // No step of the host follows, so the rows have to be in place once these calls
            // return. Position itself isn't set: the rows must go by the positions passed to them.
            _song.OnBeginPosition?.Invoke(0);
            _song.OnUpdatePosition?.Invoke(position);
            _song.OnEndPosition?.Invoke(position);
            Assert.Equal(rows, Rows);
        }
    }
}
