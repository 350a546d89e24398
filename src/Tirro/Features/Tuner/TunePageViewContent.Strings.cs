/*
 * Keeps pegs, tuner logic and page state in agreement about the chosen string and the tuned ones.
 * The state leads: a change of its active string arrives in SelectString, which informs the logic
 * and restyles the pegs, and FollowLogic writes the logic's own choice back to the state. A new
 * tuning replaces the instrument definition and empties the list of tuned strings. CheckCompletion
 * watches that list and, once it is full, leads to what follows for the tuner type.
 */
using Modules.Audio.Tuner;
using Orvo.UI;
using Tirro.Model;

namespace Tirro.Tune;

/// Which string is chosen, and which ones are done.
public sealed partial class TunePageViewContent
{
    /// <summary>
    /// Set by Advance and used up by the next ShowStrings.
    /// </summary>
    private bool _selectorCanSlide;

    /// <summary>
    /// The lowest index missing from the list, or -1 when none is: with four pegs, [0, 1, 3] gives
    /// 2.
    /// </summary>
    private int FirstUntuned(IReadOnlyCollection<int> tuned)
    {
        for (var i = 0; i < Pegs.Count; i++)
            if (!tuned.Contains(i))
                return i;
        return -1;
    }

    private void SelectString(int index)
    {
        OnPegChange.Raise();
        // Touch turns the toggle on before it changes the state, so a peg picked by hand is
        // neither punched nor played a second time here.
        if (index >= 0 && index < Pegs.Count && !Pegs[index].Toggle.IsOn)
        {
            Pegs[index].Punch();
            if (Mode == TunerMode.Reference)
                PlayReference(index);
        }

        TunerLogic.TargetString = index;
        // After the check above, because this turns on the toggle that the check reads.
        ShowStrings(index);
        // What was said of the last string is not true of this one.
        if (Mode == TunerMode.Automatic)
            HintText.Begin(Mode);
    }

    /// The disc names what sounds, as it does when the learner plays.
    private void PlayReference(int index)
    {
        TunerReferenceSound.PlayAudio(index, true);
        NoteName.Show(index < 0 ? "" : NoteNames.Of(ChordService.PitchForTunerString(index)));
    }

    private void ShowStrings(int selected)
    {
        for (var i = 0; i < Pegs.Count; i++)
        {
            // Without the event, which would call Touch and write the state again.
            Pegs[i].Toggle.SetWithoutEvent(i == selected);
            Pegs[i].Select(i == selected, withHint: !_selectorCanSlide);
        }

        _selectorCanSlide = false;
    }

    /// In chromatic mode this is how the page follows what is played.
    private void FollowLogic(int index)
    {
        // The page sets the target string too; this check ends the circle.
        if (index != ActiveString)
            SetActiveString(index);
    }

    private void ShowTuned(IReadOnlyCollection<int> tuned)
    {
        for (var i = 0; i < Pegs.Count; i++)
            Pegs[i].ShowTuned(tuned.Contains(i));
    }

    private void ChangeTuning(TuningType tuning)
    {
        // First, since labels and pitches are read from this instance. In the labels, upper case
        // comes before the replacement, which keeps the inserted tags in lower case.
        TunerInstrumentDefinition.Instance = SceneData.TunerDefinition(tuning);
        var labels = TunerInstrumentDefinition.StringLabel;
        for (var i = 0; i < Pegs.Count; i++)
            Pegs[i].Label.Text = labels[i].ToUpperInvariant().Replace("#", "<b><sup>#</sup></b>");
        ResetTuner();
    }

    private void ResetTuner()
    {
        Page.Swap(static page => page with { TunedStrings = [], ActiveString = 0 });
        var pitches = TunerInstrumentDefinition.StringPitch;
        // Pitches from 60 to 69 give a range of 48 to 73.
        TunerLogic.SetPitchRange(pitches.Min() - 12, pitches.Max() + 4);
    }

    private void CheckCompletion(IReadOnlyCollection<int> tuned)
    {
        OnStringTuned.Raise();
        if (_isTuningComplete || tuned.Count < TunerInstrumentDefinition.StringCount)
            return;
        // Set before anything is raised and not cleared again, so this method reports completion
        // once in the life of the page.
        _isTuningComplete = true;
        OnInstrumentTuned.Raise();
        SceneData.OnTuningCompleted.Raise(RouterSingleton.CurrentUrl);
        Congratulate(Page.Value.TunerType);
    }

    private void Congratulate(TunerType type)
    {
        // For TunerFtux the address changes first, because OfferSongs remembers the address it
        // starts with and gives up if that changes.
        switch (type)
        {
            case TunerType.Slim:
                ContinueButton?.Active = true;
                SkipTunerButton?.Active = false;
                break;
            case TunerType.TunerFtux:
                RouterSingleton.PushUrl("home/");
                OfferSongs().LogErrors();
                break;
            default:
                OfferSongs().LogErrors();
                break;
        }
    }
}
