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
    [InlineData("100 100 1800 900", "0 60 1366 708", false)]
    [InlineData("1250 40 700 600", "333 99 700 600", false)]
    // The second screen was disconnected.
    [InlineData("1400 50 2000 1300", "0 60 1366 708", false)]
    [InlineData("5000 50 400 400", "483 199 400 400", false)]
    // The title bar was above the screen.
    [InlineData("300 -200 400 700", "300 60 400 700")]
    public void RestoresAWindowWhereItIsVisible(string saved, string expected, bool hasSecond = true)
    {
        var restored = WindowPlacement.MoveOntoScreen(
            Read(saved), hasSecond ? [Main, Second] : [Main], titleBar: 30);
        Assert.Equal(expected, Write(restored));
    }

    /// <summary>KDE tells X11 programs on Wayland the area without panels in logical units.</summary>
    [Theory]
    [InlineData("0 0 1200 956", "0 0 2400 2000", 2, "0 0 2400 1912")]
    [InlineData("0 40 1536 824", "0 0 1920 1080", 1.25f, "0 50 1920 1030")]
    // On a second screen to the right, the area of both is cut off, or nothing is left of it.
    [InlineData("2400 0 600 1000", "2400 0 2400 2000", 2, "2400 0 2400 2000")]
    [InlineData("0 0 0 0", "2400 0 2400 2000", 2, "2400 0 2400 2000")]
    // In pixels, as elsewhere.
    [InlineData("0 0 2400 1912", "0 0 2400 2000", 2, "0 0 2400 1912")]
    [InlineData("0 0 1200 500", "0 0 1200 1000", 1, "0 0 1200 500")]
    public void CorrectsAScreenAreaInLogicalUnits(string area, string bounds, float scale, string expected) =>
        Assert.Equal(expected, Write(ScreenAreas.CorrectUnits(Read(area), Read(bounds), scale)));

    [Fact]
    public void CentresAWindowWhosePositionIsUnknown() => Assert.Equal(
        "333 114 700 570",
        Write(WindowPlacement.MoveOntoScreen(Read("0 0 700 570"), [Main, Second], titleBar: 30, isPlaced: false)));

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

    [Theory]
    [InlineData(500, 400, 800, 300)]
    [InlineData(10, 400, 800, 0)]
    [InlineData(1500, 400, 800, 1120)]
    // The user's window was larger than the screen to which it returns.
    [InlineData(500, 900, 2400, 0)]
    public void ATurnedWindowKeepsItsMiddle(int position, int size, int newSize, int expected) =>
        Assert.Equal(expected, WindowOrientation.KeepMiddle(position, size, newSize, 0, 1920));

    private static SDL_Rect Read(string text)
    {
        var numbers = text.Split(' ').Select(int.Parse).ToArray();
        return new() { x = numbers[0], y = numbers[1], w = numbers[2], h = numbers[3] };
    }

    private static string Write(SDL_Rect rect) => $"{rect.x} {rect.y} {rect.w} {rect.h}";
}
