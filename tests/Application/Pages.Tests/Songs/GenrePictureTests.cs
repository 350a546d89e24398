/*
 * Checks that no two genres share an icon, and that a title in the wrong case falls back to the
 * picture for unclassified songs.
 */
using Tirro.Songs;

namespace Pages.Tests;

public sealed class GenrePictureTests : StageTest
{
    [Fact]
    public void EachGenreHasItsOwnPicture()
    {
        Assert.Distinct(SongGenre.All.Select(
            static genre => Theme.Icon(SongGenreImageHelper.GetImageName(genre.Title))));
        Assert.Equal("hat", SongGenreImageHelper.GetImageName("Folk"));
        Assert.Equal(SongGenreImageHelper.Unclassified, SongGenreImageHelper.GetImageName("folk"));
    }
}
