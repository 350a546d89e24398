namespace Tirro.PlayAlong;

/// <summary>A song that the learner has left only for a look at something else. It waits as they have left
/// it.</summary>
internal sealed class LeftSong
{
    private (string Address, SongPlace Place)? _song;

    private static LeftSong Own => Stage.Of<LeftSong>();

    public static void Keep(string address, SongPlace place) => Own._song = (address, place);

    public static void Forget() => Own._song = null;

    /// <summary>Where the song of the address begins. Whichever it is, the one before waits no longer.</summary>
    public static SongPlace TakePlace(string address)
    {
        var place = Own._song is { } left && left.Address == address ? left.Place : SongPlace.Start;
        Forget();
        return place;
    }
}
