/*
 * Checks the cursor methods that GenerateCursors provides for the properties of a record, by
 * reading and writing through them. The source is an Observable, so writes take effect without a
 * batch.
 */
namespace Core.Tests;

using Orvo.Core;

[GenerateCursors]
public sealed record Settings(bool IsLeftHanded, string? Name)
{
    public int Tempo { get; init; } = 100;
    public IAssocable<string, string> Favourites { get; init; } = PersistentTrie<string, string>.Empty();
    public int Doubled => Tempo * 2;
}

/// <summary>
/// The property's name is a C# keyword; its cursor method is Cursorevent, without the @ sign.
/// </summary>
[GenerateCursors]
internal sealed record Hidden(int @event);

public sealed class GeneratedCursorTests
{
    [Fact]
    public void ReadsAndWritesMapEntriesByKey()
    {
        Observable<Settings> settings = new(new(false, null));
        Observable<string> song = new("b");
        settings.CursorFavourites().Cursor("a").Reset("first");
        // There is no entry for "b" yet, so the function gets the default "none", and "none
        // second" is stored under "b".
        settings.CursorFavourites().CursorToValue(song, "none").Swap(value => value + " second");
        song.Value = "a";
        // The key is itself observable: now that song is "a", the cursor reads the other entry.
        Assert.Equal("first", settings.CursorFavourites().CursorToValue((IObservable<string>)song, "none").Value);
        Assert.Equal("none second", settings.Value.Favourites["b"]);
    }

    [Fact]
    public void EveryPropertyHasACursor()
    {
        Observable<Settings> settings = new(new(false, null));
        settings.CursorIsLeftHanded().Swap(_ => true);
        settings.CursorTempo().Swap(t => t + 20);
        Assert.Equal(new(true, null) { Tempo = 120 }, settings.Value);
        Assert.Equal(3, new Observable<Hidden>(new(3)).Cursorevent().Value);
        Assert.Null(((IObservable<Settings>)settings).CursorName().Value);
    }
}
