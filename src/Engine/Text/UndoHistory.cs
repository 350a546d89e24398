namespace Engine;

/// <summary>Keeps earlier states of a text to undo changes, and later ones to redo them.</summary>
internal sealed class UndoHistory
{
    private readonly Stack<(string Text, int Caret)> _undoStates = new();
    private readonly Stack<(string Text, int Caret)> _redoStates = new();

    /// <summary>The index after the letter that was typed last, or -1 if the last change wasn't a typed
    /// letter.</summary>
    private int _typedUpTo = -1;

    /// <summary>Called before each change. Letters that are typed one after the other are undone together.</summary>
    public void RecordChange(string text, int caret, string typed)
    {
        if (typed.Length != 1 || char.IsWhiteSpace(typed[0]) || caret != _typedUpTo)
            _undoStates.Push((text, caret));
        _redoStates.Clear();
        _typedUpTo = typed.Length == 1 ? caret + 1 : -1;
    }

    public bool TryUndo(string text, int caret, out (string Text, int Caret) state) =>
        TryMove(_undoStates, _redoStates, (text, caret), out state);

    public bool TryRedo(string text, int caret, out (string Text, int Caret) state) =>
        TryMove(_redoStates, _undoStates, (text, caret), out state);

    private bool TryMove(
        Stack<(string, int)> from, Stack<(string, int)> to, (string, int) current, out (string Text, int Caret) state)
    {
        _typedUpTo = -1;
        if (!from.TryPop(out state))
            return false;
        to.Push(current);
        return true;
    }
}
