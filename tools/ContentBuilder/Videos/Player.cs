namespace ContentBuilder.Videos;

/// <summary>The scene with a person who holds the ukulele. A ring marks the part that the caption is about.</summary>
internal sealed class Player(Film film, Ukulele ukulele) : IScene
{
    /// <summary>How far a peg is turned, in degrees.</summary>
    private const float Turn = 70;

    /// <summary>How many half tones a string is too low before it is tuned up, or after it is tuned down.</summary>
    private const double Step = 0.8;

    private readonly float[] _pegs = new float[Ukulele.Strings];
    private string _place = "";
    private int _peg = -1;

    public Picture Now(double second) => new PlayerPicture(_place)
    {
        Ringing = ukulele.Ringing(second), Peg = _peg, Strings = ukulele.Names,
        Turned = new(_pegs[0], _pegs[1], _pegs[2], _pegs[3]),
    };

    public void Show(string place)
    {
        _place = place;
        _peg = -1;
    }

    /// <summary>Turns the peg of a string, which is plucked before.</summary>
    public void Tune(int @string, bool isHigher)
    {
        Show("pegs");
        _peg = @string;
        if (isHigher)
            ukulele.Detuning[@string] = -Step;
        ukulele.Pluck(@string, film.Second + 0.2);
        film.Run(1.1);
        var from = _pegs[@string];
        film.Run(0.8, part => _pegs[@string] = from + (isHigher ? Turn : -Turn) * part);
        ukulele.Detuning[@string] = isHigher ? 0 : -Step;
    }
}
