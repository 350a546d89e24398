namespace Orvo.UI.Visual;

/// <summary>A line that code can fill by its id, for developers.</summary>
public sealed class DeveloperText : Behaviour
{
    private int _hiding;

    private static State AllInstances => Stage.GetState<State>();

    public string ID { get; set; } = "";

    public required TextLabel Label { get; set; }

    public string Text
    {
        get => Label.Text;
        set => Label.Text = value;
    }

    /// <summary>Above 0 the text goes after so many seconds.</summary>
    public static void SetTextForAll(string text, string id, float hideTime)
    {
        foreach (var shown in AllInstances.Where(t => t.ID == id))
        {
            shown.Text = text;
            shown.SetHideTime(hideTime);
        }
    }

    public void SetHideTime(float hideTime)
    {
        var hiding = ++_hiding;
        if (hideTime > 0)
        {
            Stage.Running.Delays.Call(hideTime, () =>
            {
                if (hiding == _hiding && Exists)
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

    private sealed class State : HashSet<DeveloperText>;
}
