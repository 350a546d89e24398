namespace Orvo.UI.Visual;

/// <summary>A line of text for developers, which code sets by its id.</summary>
public sealed class DeveloperText : Behaviour
{
    private int _hideRequest;

    private static State AllInstances => Stage.GetState<State>();

    public string ID { get; set; } = "";

    public required TextLabel Label { get; set; }

    public string Text
    {
        get => Label.Text;
        set => Label.Text = value;
    }

    /// <summary>Sets the texts with this id. If the time is above 0, they are hidden after these seconds.</summary>
    public static void SetTextForAll(string text, string id, float hideTime)
    {
        foreach (var instance in AllInstances.Where(t => t.ID == id))
        {
            instance.Text = text;
            instance.SetHideTime(hideTime);
        }
    }

    public void SetHideTime(float hideTime)
    {
        var request = ++_hideRequest;
        if (hideTime > 0)
        {
            Stage.Running.Delays.Call(hideTime, () =>
            {
                if (request == _hideRequest && Exists)
                    Hide();
            });
        }
    }

    public void Hide() => Text = "";

    protected override void WakeStep()
    {
        AllInstances.Add(this);
        Text = "";
        Label.IsHitTestVisible = false;
    }

    protected override void DestroyStep() => AllInstances.Remove(this);

    /// <summary>All texts that exist.</summary>
    private sealed class State : HashSet<DeveloperText>;
}
