namespace Core.Tests;

using Orvo.Core;

[GenerateCursors]
public sealed record Settings(bool IsLeftHanded, string? Name)
{
    public int Tempo { get; init; } = 100;
    public int Doubled => Tempo * 2;
}

public sealed class GeneratedCursorTests
{
    [Fact]
    public void EachMemberHasItsPair()
    {
        Observable<Settings> settings = new(new(false, null));
        settings.CursorIsLeftHanded().Swap(_ => true);
        settings.CursorTempo().Swap(t => t + 20);
        Assert.Equal(new(true, null) { Tempo = 120 }, settings.Value);
        Assert.Null(((IObservable<Settings>)settings).CursorName().Value);
    }
}
