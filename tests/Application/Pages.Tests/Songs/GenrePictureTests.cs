using Tirro.Browser;
using Tirro.UI;

namespace Pages.Tests;

public sealed class GenrePictureTests : StageTest
{
    [Fact]
    public void EachGenreHasAPictureOfItsOwn()
    {
        var names = SongGenreImageHelper.GenreToFileName.Select(static row => row.Name).ToArray();
        Assert.Distinct(names.Select(Looks.Icon));
        Assert.Equal("hat", SongGenreImageHelper.GetImageName("Folk"));
        Assert.Equal(SongGenreImageHelper.Unclassified, SongGenreImageHelper.GetImageName("folk"));
    }
}
