namespace Tirro.Browser;

/// A place in a list, for a card that may be made later.
internal sealed class DisplayItem(float beginsAt, float endsAt)
{
    private SceneObject? _instance;

    /// Along the list, from its beginning.
    public float BeginsAt => beginsAt;

    public float EndsAt => endsAt;

    /// Of what the card shows, the same from one render to the next.
    public string? Id { get; init; }

    public Func<SceneObject>? Constructor { get; init; }

    public SceneObject? Instance { get => _instance; init => _instance = value; }

    public void Show()
    {
        _instance ??= Constructor?.Invoke();
        _instance?.Active = true;
    }

    /// Whether there is a card to hide.
    public bool Hide()
    {
        _instance?.Active = false;
        return _instance is not null;
    }

    /// Gives up a hidden card that can be made again.
    public void Release()
    {
        if (Constructor is null || _instance is not { Active: false })
            return;
        _instance.Destroy();
        _instance = null;
    }
}
