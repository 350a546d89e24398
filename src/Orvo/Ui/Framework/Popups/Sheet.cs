namespace Orvo.UI;

/// <summary>A panel that slides in over a page, with a button to continue and one to close.</summary>
public abstract class Sheet : Behaviour
{
    /// <summary>The id of the sheet to show, and what its buttons do.</summary>
    public interface ISheetData
    {
        string SheetId { get; set; }

        Action? OnConfirm { get; }

        Action? OnClose { get; }
    }

    public SimpleAnimator? Animator { get; set; }

    public SceneEvent Confirmed { get; } = new();

    public SceneEvent Closed { get; } = new();

    /// <summary>Called after the sheet was closed. Set by the sheet manager.</summary>
    public Action? OnDismissed { get; set; }

    protected ISheetData? SheetData { get; private set; }

    public virtual void Show(ISheetData data)
    {
        SheetData = data;
        WillAppear();
        Animator?.Appear();
    }

    public virtual void OnConfirmButtonTap()
    {
        Dismiss();
        Confirmed.Raise();
        SheetData?.OnConfirm?.Invoke();
    }

    public virtual void OnCloseButtonTap()
    {
        Dismiss();
        Closed.Raise();
        SheetData?.OnClose?.Invoke();
    }

    public virtual void WillAppear() { }

    public virtual void Dismiss(bool animated = true)
    {
        if (animated && Animator is not null)
            Animator.Disappear(OnDismissAnimationComplete);
        else
            OnDismissAnimationComplete();
    }

    public virtual void OnDismissAnimationComplete() => OnDismissed?.Invoke();
}

/// <summary>Shows one of the scene's sheets at a time.</summary>
public sealed class SheetManager : SingletonBehaviour<SheetManager>
{
    private Sheet? _currentSheet;

    public readonly record struct SheetInfo(string Id, Sheet Sheet);

    public class EngineEventWithSheetData : SceneEvent<Sheet.ISheetData>;

    public IReadOnlyList<SheetInfo> Sheets { get; set; } = [];

    public void ShowSheet(Sheet.ISheetData data)
    {
        if (_currentSheet is not null)
        {
            Log.Warning(
                $"SheetManager.ShowSheet({data.SheetId}): trying to show while already showing {_currentSheet.Name}");
            return;
        }

        var sheet = Sheets.First(s => s.Id == data.SheetId).Sheet;
        _currentSheet = sheet;
        sheet.Object.Active = true;
        sheet.OnDismissed += End;
        sheet.Show(data);

        void End()
        {
            sheet.OnDismissed -= End;
            sheet.Object.Active = false;
            _currentSheet = null;
        }
    }

    protected override void OnStart()
    {
        foreach (var info in Sheets)
            info.Sheet.Object.Active = false;
    }
}
