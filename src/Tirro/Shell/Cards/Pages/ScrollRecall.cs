namespace Tirro.Shell;

/// <summary>Restores the scroll position of a view that is shown again at the same URL.</summary>
public sealed class ScrollRecall : BasicBehaviour
{
    private const string SecondaryKey = "Secondary";

    public required ScrollView View { get; init; }

    /// <summary>Returns the key under which the position is stored.</summary>
    public string SaveKey() => Object.Name + Url.Parse(RouterSingleton.CurrentUrl).Path;

    public string SaveKeySecondary() => SaveKey() + SecondaryKey;

    public void Save() => ScrollPosition.SetPosition(SaveKey(), View.NormalisedPosition);

    /// <summary>Stores a second position, which scrolling doesn't overwrite.</summary>
    public void SaveSecondaryPosition() => ScrollPosition.SetPosition(SaveKeySecondary(), View.NormalisedPosition);

    /// <summary>Restores the position stored by <see cref="SaveSecondaryPosition"/>.</summary>
    public void RecallToSecondaryPosition() => Recall(SaveKeySecondary());

    protected override void StartStep() => View.Moved.AddListener(_ => Save());

    protected override void EnableStep() => Recall(SaveKey());

    /// <summary>Restores a position in the next frame, when the content has its size.</summary>
    private void Recall(string key)
    {
        var position = ScrollPosition.GetPosition(key);
        CoroutineHost.InvokeDelayed(0, () => EngineLast.ExecuteInLateUpdate(() =>
        {
            if (View.Exists)
                View.NormalisedPosition = position;
        }));
    }
}
