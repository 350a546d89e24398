namespace Tirro.Browser;

using Orvo.Core;

/// <summary>Leaves a view that is shown again where the learner had scrolled it, as long as the address is the
/// same.</summary>
public sealed class ScrollRecall : BasicBehaviour
{
    private const string SecondaryKey = "Secondary";

    public required ScrollView View { get; init; }

    public string SaveKey() => Object.Name + Url.Parse(RouterSingleton.CurrentUrl).Path;

    public string SaveKeySecondary() => SaveKey() + SecondaryKey;

    public void Save() => ScrollPosition.SetPosition(SaveKey(), View.NormalisedPosition);

    /// <summary>Kept apart from where the view goes by itself.</summary>
    public void SaveSecondaryPosition() => ScrollPosition.SetPosition(SaveKeySecondary(), View.NormalisedPosition);

    public void RecallToSecondaryPosition() => Recall(SaveKeySecondary());

    protected override void StartStep() => View.Moved.AddListener(_ => Save());

    protected override void EnableStep() => Recall(SaveKey());

    /// <summary>What is shown has its size only then. The view may be gone again by that time.</summary>
    private void Recall(string key)
    {
        var place = ScrollPosition.GetPosition(key);
        CoroutineHost.InvokeDelayed(0, () => EngineLast.ExecuteInLateUpdate(() =>
        {
            if (View.Exists)
                View.NormalisedPosition = place;
        }));
    }
}
