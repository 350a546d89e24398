using SDL;

namespace Engine.Tests;

public sealed class WindowPlacementTests
{
    private static readonly SDL_Rect Main = new() { x = 0, y = 30, w = 1366, h = 738 };
    private static readonly SDL_Rect Second = new() { x = 1366, y = 0, w = 2560, h = 1440 };

    [Theory]
    [InlineData("300 120 700 600", "300 120 700 600")]
    [InlineData("1400 50 2000 1300", "1400 50 2000 1300")]
    // Half of it is beyond the edge, where the user has moved it.
    [InlineData("-350 120 700 600", "-350 120 700 600")]
    // The main screen has become smaller.
    [InlineData("100 100 1800 900", "100 100 1366 708", false)]
    [InlineData("1250 40 700 600", "333 99 700 600", false)]
    // The second screen was disconnected.
    [InlineData("1400 50 2000 1300", "0 45 1366 708", false)]
    [InlineData("5000 50 400 400", "483 199 400 400", false)]
    // The title bar was above the screen.
    [InlineData("300 -200 400 700", "300 60 400 700")]
    public void RestoresAWindowWhereItIsVisible(string saved, string expected, bool hasSecond = true)
    {
        var numbers = saved.Split(' ').Select(int.Parse).ToArray();
        var restored = WindowPlacement.MoveOntoScreen(
            new() { x = numbers[0], y = numbers[1], w = numbers[2], h = numbers[3] },
            hasSecond ? [Main, Second] : [Main], titleBar: 30);
        Assert.Equal(expected, $"{restored.x} {restored.y} {restored.w} {restored.h}");
    }

    [Fact]
    public void RestoresTheSizeOfATurnedWindow()
    {
        WindowOrientation turn = new();
        var room = (1920, 1080);
        Assert.Equal((892, 412), turn.ChangeOrientation(SurfaceOrientation.Landscape, 412, 892, room));
        Assert.Equal((412, 892), turn.ChangeOrientation(SurfaceOrientation.Any, 892, 412, room));
        turn.ChangeOrientation(SurfaceOrientation.Landscape, 412, 892, room);
        Assert.Equal((1600, 900), turn.ChangeOrientation(SurfaceOrientation.Any, 1600, 900, room));
        Assert.Equal((1080, 540), turn.ChangeOrientation(SurfaceOrientation.Landscape, 600, 1200, (1080, 2000)));
        Assert.Equal((600, 1200), turn.ChangeOrientation(SurfaceOrientation.Any, 1080, 540, room));
    }
}
