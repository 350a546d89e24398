/*
 * Drives a headless instance of the application through random steps and throws as soon as the
 * state contradicts a small model of what each learner should have. Step opens one of two
 * simulated computers if none is on, acts once, and then usually calls Settle, which waits for
 * loading and saving, and Check, which compares. The expectations live in Learner and Computer:
 * Practise records a thing as waiting on its computer, and Check moves it to the learner's
 * delivered things once there is a network. Open and Close carry the clock and the weekly start
 * from one session to the next. While reads are held back, steps merely change the account or the
 * network, until Settle or Close lets the reads go.
 */
using System.Text;
using Backend;
using Orvo.Music.Instrument;
using Orvo.Remoting;
using Tirro;
using Tirro.Accounts;
using Tirro.DailyPractice;
using Tirro.Model;
using Tirro.Settings;
using Tirro.Shell;

namespace Support.Walk;

/// <summary>Learners who take turns at two computers: at random they practise, sign up, log in and out, lose the
/// network, change the instrument and delete what they have, over days. After each step everybody has to find what they
/// have earned, and nothing of anybody else.</summary>
/// <param name="place">The address of the server, or the file that both computers use.</param>
/// <param name="setServer">Starts or stops the server; null if the cloud is a file, which is always there.</param>
internal sealed class RandomLives(string folder, string place, int seed, Action<bool>? setServer = null) : IDisposable
{
    /// <summary>
    /// Bounds the history that a failure prints; older steps are dropped.
    /// </summary>
    private const int RememberedSteps = 300;

    /// <summary>The number of lessons of each of the first three modules.</summary>
    private const int LessonsOfModule = 6;

    /// <summary>
    /// Ten links: four fixed ones and the six lessons of module 1. CompleteActivity draws from them
    /// when it has no task to follow.
    /// </summary>
    private static readonly string[] Activities =
    [
        "karaoke/101/player/", "karaoke/102/player/", "tune/", "practice/chordquiz/2-5?chords=C,F,G7",
        .. Enumerable.Range(1, LessonsOfModule).Select(static lesson => LinkToLesson(1, lesson)),
    ];

    /// <summary>
    /// The same seed gives the same draws, but popups use some of them too. An added or removed
    /// draw changes what follows it.
    /// </summary>
    private readonly Random _random = new(seed);
    private readonly Queue<string> _latest = [];
    private readonly List<Learner> _accounts = [];
    private readonly Computer[] _computers = [new("home"), new("school")];
    /// <summary>
    /// Set by Open and kept after Close, which still writes the weekly start to it. The first Open
    /// must come before any use of Present.
    /// </summary>
    private Computer _computer = null!;
    /// <summary>
    /// Null means that the program is closed. Open sets it, Close clears it, and Step looks at it
    /// to decide whether to open.
    /// </summary>
    private HeadlessHost? _host;
    private Cloud? _cloud;
    /// <summary>
    /// Both computers share this time. Close stores it and Open starts the next host with it, so
    /// days never go backwards when learners change computers.
    /// </summary>
    private DateTimeOffset _now = new(2030, 5, 15, 10, 0, 0, TimeSpan.Zero);
    /// <summary>
    /// Not null while reads from the cloud are held back. Completing it lets them go on.
    /// </summary>
    private TaskCompletionSource? _slowness;
    private int _learners;
    /// <summary>
    /// How many lines of the current log Check has already examined. Open resets it, because a new
    /// host begins a new log.
    /// </summary>
    private int _readLines;

    /// <summary>Called with the clock of the computer that is on.</summary>
    public Action<TimeProvider>? TimeChanged { get; init; }

    public int Steps { get; private set; }

    /// <summary>The errors that were logged, each once.</summary>
    public HashSet<string> Errors { get; } = [];

    /// <summary>
    /// Valid between Open and Close.
    /// </summary>
    private HeadlessHost Host => _host!;

    private Cloud Cloud => _cloud!;

    private Learner Present
    {
        // Reading creates a learner with the next number if nobody is at the computer. Setting
        // null therefore means that someone new sits down, and the next read names them, for
        // example Learner4 after Learner3.
        get => _computer.Present ??= new($"Learner{++_learners}");
        set => _computer.Present = value;
    }

    private static TirroModel Model => CoreModelLocator.CoreModel.Value;

    private static AuthenticationController Controller => AuthenticationController.Instance;

    private sealed class Learner(string name)
    {
        /// <summary>
        /// Things are named after their learner with an x behind the number, so those of Learner1
        /// can't be mistaken for those of Learner10.
        /// </summary>
        public string Name => name;

        public string Email => name.ToLowerInvariant() + "@example.org";

        public string Password { get; set; } = "four strings";

        /// <summary>The computers on which a new password ends the session.</summary>
        public HashSet<Computer> EndedSessions { get; } = [];

        /// <summary>The hour of the reminders, which is different for each learner; 0 until they have chosen
        /// it.</summary>
        public int ReminderHour { get; set; }

        /// <summary>
        /// Set once the cloud has confirmed a sign-up. While it is false, the learner is a guest
        /// who exists on one computer.
        /// </summary>
        public bool HasAccount { get; set; }

        /// <summary>
        /// Numbers the things this learner has done, across both computers, so no two get the same
        /// name.
        /// </summary>
        public int Count { get; set; }

        /// <summary>What every computer has to show that reaches the server.</summary>
        public HashSet<string> Delivered { get; } = [];

        /// <summary>The most that the server knew.</summary>
        public Earnings Earnings { get; set; }
    }

    /// <summary>Values that may never decrease, the last two not within a day.</summary>
    private readonly record struct Earnings(
        int Experience, int Stars, int Events, int Lessons, int Weeks, DateTime Day, int Tasks, int Chests)
    {
        /// <summary>
        /// Reads the running model, so it describes whoever's profile is loaded at that moment.
        /// </summary>
        public static Earnings Now => new(
            CategoryLevelData.Categories.Sum(
                static category => Model.ProgressionData.CategoryLevelData[category].Xp),
            Model.ProgressionData.UkuleleLevelData.TotalStars, Model.ProgressionData.ProgressionEvents.Count,
            Model.ContentVisits.CollectionLessonsCompleted.Keys.Sum(
                static module => Model.ContentVisits.GetCompletedLessons(module).Count),
            Progression.GetCompletedWeeks(Model.ProgressionData.ProgressionEvents).Count,
            Stage.Running.Clock.LocalNow.Date,
            Model.PracticeSessionData.CurrentPracticeSession.Tasks?.Count(static task => task.Completed) ?? 0,
            Model.DailyChallengeData.CompletedObjectivesCount);

        /// <summary>
        /// One lower value is enough. Tasks and chests count when the days are equal: 1 task after
        /// 3 is a loss on the same day, but not on the next one, when new tasks begin.
        /// </summary>
        public bool IsLessThan(Earnings other) => Experience < other.Experience || Stars < other.Stars
            || Events < other.Events || Lessons < other.Lessons || Weeks < other.Weeks
            || Day == other.Day && (Tasks < other.Tasks || Chests < other.Chests);
    }

    private sealed class Computer(string name)
    {
        /// <summary>
        /// Also the name of the folder below which this computer keeps its files.
        /// </summary>
        public string Name => name;

        public Learner? Present { get; set; }

        /// <summary>What the operating system starts each week, even while the program is closed.</summary>
        public string WeeklyStart { get; set; } = "";

        /// <summary>What was earned here, and hasn't reached the server.</summary>
        public Dictionary<Learner, HashSet<string>> Waiting { get; } = [];

        /// <summary>
        /// Returns the stored set itself, creating it if needed, so that callers can add to it or
        /// clear it.
        /// </summary>
        public HashSet<string> WaitingOf(Learner learner) =>
            Waiting.TryGetValue(learner, out var things) ? things : Waiting[learner] = [];
    }

    /// <summary>
    /// One random step. Throws if a check fails, with the latest steps in the message.
    /// </summary>
    public void Step()
    {
        Steps++;
        if (_host is null)
            Open(_random.Next(2), isOffline: false);
        // While reads are held back, a change of the account is what can collide with a profile
        // that is still loading. Other actions would call Settle and end the delay.
        if (_slowness is null)
            Act();
        else
            ChangeAccount();
        // DeleteAll leaves the program closed. The next step opens it again, perhaps on the other
        // computer.
        if (_host is null)
            return;
        // Normally one step in four goes on without waiting. With a slow network it is seven in
        // eight, so that several account changes can pile up before Settle releases the reads.
        if (_slowness is null ? _random.Next(4) == 0 : _random.Next(8) > 0)
        {
            // The next step comes before this one has had its effect.
            Host.Step(_random.Next(1, 5));
            return;
        }

        Settle();
        Check();
    }

    public void Dispose() => Close();

    /// <summary>Does what makes the application read another profile.</summary>
    private void ChangeAccount()
    {
        // Without a network, restoring it comes first, since signing in or out would hardly get
        // anywhere. Otherwise the choice depends on whether the learner has an account.
        if (Cloud.SimulatesOffline || _random.Next(6) == 0)
            ToggleNetwork();
        else if (Present.HasAccount)
            LogOut();
        else if (_random.Next(3) > 0)
            SignUp();
        else
            LogIn();
    }

    private void ToggleNetwork()
    {
        // A file as the cloud can't be out of reach, so the simulation then stays online
        // throughout.
        if (setServer is null)
            return;
        Cloud.SimulatesOffline = !Cloud.SimulatesOffline;
        Note(Cloud.SimulatesOffline ? "no network" : "network");
        // Waits until the connection has noticed the change, so that later steps don't act on the
        // old state.
        Host.WaitUntil(() => Cloud.IsConnected != Cloud.SimulatesOffline);
    }

    private void Act()
    {
        // A number whose guard fails goes to the default. The account is thus deleted in about 1
        // of 78 draws, and the other two thirds of number 6 become practice.
        switch (_random.Next(26))
        {
            case 0 or 1:
                SignUp();
                break;
            case 2 or 3:
                LogIn();
                break;
            case 4 or 5:
                LogOut();
                break;
            case 6 when _random.Next(3) == 0:
                DeleteAccount();
                break;
            case 7 when _random.Next(3) == 0:
                DeleteAll();
                break;
            case 8 or 9 or 10:
                ToggleNetwork();
                break;
            case 11 or 12:
                if (_random.Next(2) == 0)
                {
                    Note("close");
                    Close();
                }
                else
                {
                    // Settling and checking first means that what is expected has been saved
                    // before the program is killed. The activity that may follow is in no expected
                    // set, so losing it is allowed, but CheckRewards won't accept a module without
                    // its reward.
                    Settle();
                    Check();
                    if (_random.Next(2) == 0)
                        CompleteActivity();
                    // Zero to three steps, so the kill can hit while the activity is being saved.
                    Host.Step(_random.Next(4));
                    Kill();
                }

                // The learner may come back to either computer. Starting offline needs a server
                // that can be stopped.
                Open(_random.Next(2), isOffline: setServer is not null && _random.Next(3) == 0);
                break;
            case 13:
                var tuning = (TuningType)_random.Next(4);
                Note($"{tuning}");
                CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(_ => new(tuning));
                break;
            case 14 or 15:
                // Half of the pauses are shorter than 90 minutes. The others reach 2999 minutes,
                // noted as 2.01:59, and can cross midnight, after which CheckToday expects new
                // tasks.
                var pause = TimeSpan.FromMinutes(_random.Next(2) == 0 ? _random.Next(90) : _random.Next(3000));
                Note($"{pause:d\\.hh\\:mm} later");
                // The clock jumps between pause and resume, as it does for a program that was in
                // the background.
                Host.Pause();
                Host.Time.Advance(pause);
                Host.Resume();
                break;
            case 16:
                SlowDown();
                break;
            case 17:
                PlayAsGuest();
                break;
            case 18:
                // The profile has to be loaded before progress is added to it.
                Settle();
                CompleteActivity();
                break;
            case 19:
                ChangePasswordElsewhere();
                break;
            case 20:
                ChooseReminders();
                break;
            default:
                Practise();
                break;
        }
    }

    /// <summary>Practises while nobody can be signed in. This progress has to find its profile, whatever happens before
    /// that is read.</summary>
    private void PlayAsGuest()
    {
        // LogOut does nothing for a guest, so there would be no change of profile to test.
        if (!Present.HasAccount)
            return;
        if (!Cloud.SimulatesOffline)
            ToggleNetwork();
        // A successful logout puts a new learner at the computer, and what Practise does next
        // belongs to them. SlowDown comes last because Practise and Settle would release the reads
        // at once.
        LogOut();
        Practise();
        Settle();
        Check();
        SlowDown();
    }

    /// <summary>Holds back what is read until the next step that waits for it.</summary>
    private void SlowDown()
    {
        Note("slow network");
        TaskCompletionSource slowness = new();
        // The interceptor captures the local variable, because the field becomes null as soon as
        // the reads are released.
        _slowness = slowness;
        Cloud.Interceptor = call => call.StartsWith("read", StringComparison.Ordinal) ? slowness.Task : null;
    }

    /// <summary>
    /// For module 2 and lesson 3 this gives
    /// lesson/2-3?collection=module_1_2&amp;lesson_number=3&amp;module_number=2.
    /// </summary>
    private static string LinkToLesson(int module, int lesson) =>
        $"lesson/{module}-{lesson}?collection=module_1_{module}&lesson_number={lesson}&module_number={module}";

    private void CompleteActivity()
    {
        if (_random.Next(3) == 0)
        {
            var module = _random.Next(1, 4);
            Note($"module {module}");
            // No step of the host runs between the lessons, so a kill right afterwards tests
            // whether the module and its reward are saved as one.
            for (var lesson = 1; lesson <= LessonsOfModule; lesson++)
                Progression.Complete(LinkToLesson(module, lesson));
            return;
        }

        // Half of the time the next open task of today's practice is taken. If there is none, or
        // the coin says otherwise, it is one of the fixed activities.
        var activity = _random.Next(2) == 0
            && PracticeTaskCards.FindNextLink(Model.PracticeSessionData.CurrentPracticeSession) is { } task
            ? task : Activities[_random.Next(Activities.Length)];
        Note(activity);
        Progression.Complete(activity);
    }

    /// <summary>Ends the program without a chance to save anything.</summary>
    private void Kill()
    {
        Note("kill");
        var data = Host.Folders.Data;
        var killed = data + ".killed";
        // Other threads may still write, and a part of that would be no state in which a program can end.
        string before;
        do
        {
            // File.Copy refuses to overwrite, so the copy of an earlier attempt has to go first.
            if (Directory.Exists(killed))
                Directory.Delete(killed, recursive: true);
            // The listing is taken before and after copying. If they differ, something was written
            // meanwhile, and the copy is made again.
            before = DescribeFiles(data);
            CopyFolder(data, killed);
        }
        while (DescribeFiles(data) != before);

        // Closing may still save. Putting the earlier copy in place of the folder undoes that, as
        // if the program had ended at the moment of the copy.
        Close();
        Directory.Delete(data, recursive: true);
        Directory.Move(killed, data);
    }

    /// <summary>
    /// Includes the time of the last write, so a file that was rewritten at the same length still
    /// counts as changed.
    /// </summary>
    private static string DescribeFiles(string folder) => string.Join('\n', new DirectoryInfo(folder)
        .GetFiles("*", SearchOption.AllDirectories).Select(static f => $"{f} {f.Length} {f.LastWriteTimeUtc.Ticks}"));

    private static void CopyFolder(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from))
            File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (var folder in Directory.GetDirectories(from))
            CopyFolder(folder, Path.Combine(to, Path.GetFileName(folder)));
    }

    private void Practise()
    {
        // Loads the profile first, so the thing goes to the learner who is present. Settle may
        // itself call Practise through ReturnToAccount, which is why the name is chosen
        // afterwards.
        Settle();
        var kind = _random.Next(4);
        // The seventh thing of Learner3, a favourite, is called Learner3x7f. The last letter tells
        // in a failure which kind was lost.
        var thing = $"{Present.Name}x{++Present.Count}{"pfch"[kind]}";
        Note($"{thing}");
        // Expected on this computer from now on, with or without a network, until Check counts it
        // as delivered.
        _computer.WaitingOf(Present).Add(thing);
        // Each kind stores the name in a place that Seen reads. A new kind has to be added there
        // too, or Check will report it as lost.
        switch (kind)
        {
            case 0:
                CoreModelLocator.CoreModel.CursorMySongs().Swap(songs => songs with
                {
                    Playlists = songs.Playlists.Assoc(PlaylistData.NewUid(), PlaylistData.New(thing)),
                });
                break;
            case 1:
                CoreModelLocator.CoreModel.CursorMySongs().Swap(songs => songs with
                {
                    Favourites = songs.Favourites.Assoc(thing, PlaylistData.Now),
                });
                break;
            case 2:
                CoreModelLocator.CoreModel.CursorChordHistory().Swap(history => history.With(new()
                {
                    songId = thing, timeStamp = Host.Stage.Clock.UtcNow.UtcDateTime, labels = ["C"], repetitions = [1],
                    totalChords = [1], percentages = [1],
                }));
                break;
            default:
                Progression.Progress(new()
                {
                    id = thing, progressionSubtype = ProgressionSubtype.ChordPractice, streakItem = true,
                    Timestamp = Host.Stage.Clock.UtcNow.UtcDateTime,
                });
                break;
        }
    }

    /// <summary>Ends the session of the learner on both computers, as a new password on a third one does.</summary>
    private void ChangePasswordElsewhere()
    {
        if (!Present.HasAccount || Cloud.SimulatesOffline)
            return;
        Settle();
        Note("new password on another computer");
        var password = $"{_random.Next(1_000_000):000000} strings";
        // A third client with its own folder, but the same cloud and clock. It signs in with the
        // old password, which is why the learner's password is replaced afterwards.
        using (Cloud phone = new(new(place, Path.Combine(folder, "phone")) { Time = Host.Time }))
        {
            Host.Wait(phone.Accounts.SignInAsync(new(Present.Email, Present.Password)));
            Host.Wait(phone.Accounts.ChangePasswordAsync(new(Present.Email, Present.Password), password));
            Host.Wait(phone.Accounts.SignOutAsync());
        }

        Present.Password = password;
        // Looks at the learner actually present at each computer. The other one keeps its mark
        // until it is next settled with a network.
        Present.EndedSessions.UnionWith(_computers.Where(computer => computer.Present == Present));
        Settle();
    }

    /// <summary>Logs in again after a new password on another computer. What was done meanwhile is kept.</summary>
    private void ReturnToAccount()
    {
        // Removing the mark also ends the recursion: the calls of Settle below come back here and
        // find nothing to do. Offline the mark stays for later.
        if (Cloud.SimulatesOffline || !Present.EndedSessions.Remove(_computer))
            return;
        // Waits until the ended session has been replaced by a user without an email and their
        // profile is loaded, for at most 4000 steps.
        for (var i = 0; i < 4000 && !(Cloud.Accounts.CurrentUser is { Email: null } && Model.ProfileLoaded); i++)
        {
            Host.StepWithoutDrawing();
            Thread.Sleep(1);
        }

        // Done as a guest, yet recorded for the same learner, because Present hasn't changed.
        // Check then demands it after the login.
        if (_random.Next(2) == 0)
            Practise();
        Note($"{Present.Name} logs in again");
        Do(AccountConfirmations.LogIn(Present.Email, Present.Password));
        Settle();
    }

    private void ChooseReminders()
    {
        if (Cloud.SimulatesOffline)
            return;
        Settle();
        // The number in the name makes the hour unique: Learner12 gets 12. An hour of somebody
        // else is thereby recognisable in CheckReminders.
        Present.ReminderHour = int.Parse(Present.Name["Learner".Length..]);
        Note($"reminders at {Present.ReminderHour}");
        CoreModelLocator.CoreModel.CursorNotificationData().Reset(
            new() { ReminderDays = [.. Enumerable.Repeat(true, 7)], ReminderTime = Present.ReminderHour });
        Host.Step(2);
    }

    private void SignUp()
    {
        if (Present.HasAccount)
            return;
        // One time in four, if there are accounts, a guest tries the email and password of an
        // existing one.
        var other = _accounts.Count > 0 && _random.Next(4) == 0 ? _accounts[_random.Next(_accounts.Count)] : null;
        Note(other is null ? $"{Present.Name} signs up" : $"{Present.Name} signs up as {other.Name}");
        Do(Controller.SignUpAsync((other ?? Present).Email, (other ?? Present).Password));
        if (other is not null)
        {
            // The outcome is read from the cloud, since popups are answered at random and the
            // attempt may be cancelled or fail. If neither email is signed in, the expectations
            // stay as they were.
            if (Cloud.Accounts.CurrentUser?.Email == other.Email)
                Replace(other);
        }
        else if (Cloud.Accounts.CurrentUser?.Email == Present.Email)
        {
            Present.HasAccount = true;
            _accounts.Add(Present);
        }
    }

    private void LogOut()
    {
        if (!Present.HasAccount)
            return;
        Note("log out");
        Do(Controller.LogOutAsync());
        // The next read of Present creates a new learner. Things still waiting here stay recorded
        // for the old one, who must find them on returning.
        if (Cloud.Accounts.CurrentUser?.Email is null)
            Present = null!;
    }

    private void LogIn()
    {
        // Logging in starts from a guest and needs an account that was created earlier.
        if (Present.HasAccount || _accounts.Count == 0)
            return;
        var learner = _accounts[_random.Next(_accounts.Count)];
        Note($"{learner.Name} logs in");
        Do(AccountConfirmations.LogIn(learner.Email, learner.Password));
        if (Cloud.Accounts.CurrentUser?.Email == learner.Email)
            Replace(learner);
    }

    private void Replace(Learner learner)
    {
        // The guest's things are given up, because AnswerPopup never chooses to add them to the
        // account. The new login uses the current password, so an ended session no longer matters
        // here.
        _computer.Waiting.Remove(Present);
        Present = learner;
        learner.EndedSessions.Remove(_computer);
    }

    private void DeleteAccount()
    {
        if (!Present.HasAccount)
            return;
        Note($"{Present.Name} deletes the account");
        Controller.DeleteAccount();
        // The deletion returns no task to wait for, so Do waits for the controller's pending state
        // alone.
        Do(Task.CompletedTask);
        // The deletion may have been declined in a popup. The learner is forgotten when their
        // account is no longer signed in.
        if (Cloud.Accounts.CurrentUser?.Email != Present.Email)
            Remove(Present);
    }

    private void DeleteAll()
    {
        Note($"{Present.Name} deletes all data");
        // Kept in a variable, because Present may become somebody else below.
        var learner = Present;
        var reset = ResetData.ResetUserData();
        // Other popups may come first.
        for (var i = 0; i < 60 && !reset.IsCompleted; i++)
        {
            Host.Step(60);
            if (Host.Stage.Scenes.Find("Secondary") is { ActiveInTree: true })
                Host.Click("Secondary");
            else
                AnswerPopup();
        }

        Host.Wait(reset);
        // A guest is gone for good. A learner with an account just leaves this computer: what was
        // delivered is still expected at their next login.
        if (!learner.HasAccount)
            Remove(learner);
        else
            Present = null!;
        // Without a network, changes still have to reach the server, and the account has to be deleted there.
        var isDelivered = !Cloud.SimulatesOffline;
        Host.Wait(Cloud.SettleAsync());
        // A file that both computers use keeps accounts with a password.
        var root = setServer is null && !learner.HasAccount ? folder : Path.Combine(folder, _computer.Name);
        // The program is closed before its files are searched, so that nothing is still being
        // written. The x after the name keeps Learner1 from matching Learner10.
        Close();
        if (isDelivered && FindTrace(root, learner.Name + "x") is { } file)
            Fail($"{learner.Name} is still in {file}.");
    }

    /// <summary>Returns a file that contains a text, or null.</summary>
    private static string? FindTrace(string folder, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        return Directory.GetFiles(folder, "*", SearchOption.AllDirectories)
            .FirstOrDefault(file => File.ReadAllBytes(file).AsSpan().IndexOf(bytes) >= 0);
    }

    private void Remove(Learner learner)
    {
        // Forgets the learner on both computers, so that neither expects anything of them.
        _accounts.Remove(learner);
        foreach (var computer in _computers)
        {
            computer.Waiting.Remove(learner);
            if (computer.Present == learner)
                computer.Present = null;
        }
    }

    /// <summary>Waits for an operation, and answers what is asked meanwhile.</summary>
    private void Do(Task operation)
    {
        // At most 4000 steps, with a popup answered after each 60. After 600 steps it also sleeps,
        // to give real time to work on other threads.
        for (var i = 0; i < 4000 && (!operation.IsCompleted || Controller.Value.Pending); i++)
        {
            Host.StepWithoutDrawing();
            if (i % 60 == 59)
                AnswerPopup();
            if (i > 600)
                Thread.Sleep(1);
        }

        if (!operation.IsCompleted || Controller.Value.Pending)
            Fail("The operation doesn't end.");
        Host.Wait(operation);
    }

    private void AnswerPopup()
    {
        if (PopupManager.Instance?.AnswerablePopup is not { } popup)
            return;
        // Nobody takes along the progress of another learner.
        var buttons = popup.GetAllBelow<Button>().Where(static button =>
            button.ActiveAndEnabled && button.Object.Name != AccountConfirmations.AddProgress).ToList();
        // Without a suitable button the popup is dismissed with Escape, or the operation would
        // wait for an answer forever.
        if (buttons.Count == 0)
        {
            Host.PressKey(Key.Escape);
            return;
        }

        // A random answer may also cancel, so callers have to look at the result instead of
        // assuming success.
        var button = buttons[_random.Next(buttons.Count)];
        Note($"answer \"{button.Object.Name}\"");
        button.Press();
    }

    private void Open(int computer, bool isOffline)
    {
        _computer = _computers[computer];
        Note($"open at {_computer.Name}{(isOffline ? " without network" : "")}");
        var root = Path.Combine(folder, _computer.Name);
        ProgramInfo program = new("Lives", "example.lives") { Folders = Folders.CreateBelow(root) };
        _host = new(program: program) { HasPendingWork = static () => true };
        Host.Time.Start = _now;
        // Hands over what this computer's system had scheduled when it was last on, so
        // CheckReminders notices a start left by another learner.
        Host.WeeklyStartText = _computer.WeeklyStart;
        _readLines = 0;
        TimeChanged?.Invoke(Host.Time);
        // The server is stopped while the cloud is created and started again after the simulation
        // of offline is switched on. Otherwise the cloud could connect in between.
        if (isOffline)
            setServer?.Invoke(false);
        _cloud = new(new(place, Host.Folders.Data)
        {
            ContentFolder = Host.Folders.Content, Time = Host.Time, OperatorKey = "lives",
        });
        // The lambda reads the property at each call, so it uses the cloud that is open then.
        NetworkResource.CreateClient = timeout => Cloud.Web.CreateClient(timeout);
        Cloud.SimulatesOffline = isOffline;
        if (isOffline)
            setServer?.Invoke(true);
        else
            Host.Wait(Cloud.Configuration.PublishAsync("t3_template_onboarding_rc", ""));
        Startup.Begin(Host.Stage, Cloud);
        // Up to 7200 steps. An offline start gets the network after 1800, but not if this learner
        // has things waiting here: they have used this computer before and must get in without it.
        for (var i = 0; i < 60 * 120 && !IsOpen(); i++)
        {
            Host.StepWithoutDrawing();
            if (i % 60 == 59)
                AnswerPopup();
            // Nobody can begin on a new computer without a network.
            if (i == 60 * 30 && Cloud.SimulatesOffline)
            {
                if (_computer.Present is { } learner && _computer.WaitingOf(learner).Count > 0)
                    Fail("What was done waits for the network.");
                Note("network");
                Cloud.SimulatesOffline = false;
            }
        }

        if (!IsOpen())
            Fail("The application doesn't open.");
        Settle();
        Check();

        // The main scene may be loaded while the splash screen is still there, so both are looked
        // at.
        bool IsOpen() => Host.Stage.Scenes.Loaded.Any(static scene => scene.Name == "Main")
            && !Host.Stage.Scenes.Loaded.Any(static scene => scene.Name == "Splash");
    }

    private void Close()
    {
        if (_host is null)
            return;
        // Lets held reads finish first, so that nothing waits for them while everything is
        // disposed of.
        _slowness?.TrySetResult();
        _slowness = null;
        // The time and the weekly start have to be read before the host is disposed of.
        _now = Host.Time.GetUtcNow();
        _computer.WeeklyStart = Host.WeeklyStartText ?? "";
        Host.Stage.Dispose();
        Cloud.Dispose();
        Host.Dispose();
        _host = null;
        _cloud = null;
    }

    private void Settle()
    {
        // The interceptor goes before the held reads are released, so that reads which follow from
        // them aren't held again.
        Cloud.Interceptor = null;
        _slowness?.TrySetResult();
        _slowness = null;
        Host.Step(60);
        for (var i = 0; i < 4000 && !IsSettled(); i++)
        {
            Host.StepWithoutDrawing();
            if (i % 60 == 59)
                AnswerPopup();
            // Whoever has logged in has to wait for their progress.
            if (i == 600 && Cloud.SimulatesOffline)
                ToggleNetwork();
            if (i > 600)
                Thread.Sleep(1);
        }

        if (!IsSettled())
            Fail($"{Present.Name}'s progress doesn't arrive.");
        // A loaded profile isn't enough: pending changes have to reach the cloud, and the 30 steps
        // let the application take in what came back.
        Host.Wait(Cloud.SettleAsync());
        Host.Step(30);
        ReturnToAccount();

        // Offline, a guest needs no loaded profile. Online, there has to be a user too, though not
        // one with an email.
        bool IsSettled() => !Controller.Value.Pending && (Cloud.SimulatesOffline
            ? Model.ProfileLoaded || !Present.HasAccount
            : Model.ProfileLoaded && Cloud.Accounts.CurrentUser is not null);
    }

    private void Check()
    {
        var user = Cloud.Accounts.CurrentUser;
        // Works in both directions: a guest must not be signed in with an email, and a learner
        // with an account must be signed in with their own.
        if ((user?.Email is not null) != Present.HasAccount || user?.Email is not null && user.Email != Present.Email)
            Fail($"{user?.Email ?? "Nobody"} is signed in instead of {Present.Name}.");
        var waiting = _computer.WaitingOf(Present);
        var isOnline = !Cloud.SimulatesOffline;
        // Relies on a preceding Settle, after which waiting things count as known to the server
        // and are expected on each computer that is online.
        if (isOnline)
        {
            Present.Delivered.UnionWith(waiting);
            waiting.Clear();
        }

        // Offline, this computer can't know what was done on the other one, so just its own
        // waiting things are demanded.
        var expected = isOnline ? Present.Delivered : waiting;
        // What was done elsewhere may still be on its way.
        for (var i = 0; i < 1200 && expected.Except(Seen()).Any(); i++)
        {
            Host.StepWithoutDrawing();
            Thread.Sleep(1);
        }

        var seen = Seen();
        if (seen.Find(thing => !thing.StartsWith(Present.Name + "x", StringComparison.Ordinal)) is { } foreign)
            Fail($"{Present.Name} has {foreign}");
        // A playlist has a fresh key besides its name, so the same one could be stored under two
        // keys. Seen keeps such duplicates for this comparison.
        if (seen.Count != seen.Distinct().Count())
            Fail("Something is there twice.");
        var missing = expected.Except(seen).ToList();
        if (missing.Count > 0)
            Fail($"{Present.Name} has lost {string.Join(' ', missing)}");
        var earnings = Earnings.Now;
        // Compared online, because offline the other computer's progress may be missing. The
        // values then become the new minimum.
        if (isOnline && earnings.IsLessThan(Present.Earnings))
            Fail($"{Present.Name} has {earnings} instead of {Present.Earnings}.");
        if (isOnline)
            Present.Earnings = earnings;
        CheckRewards();
        CheckToday();
        CheckReminders();
        // Looks at lines added since the last check and keeps the first line of each text, so that
        // the same error with another stack trace is listed once.
        Errors.UnionWith(Host.Log.Skip(_readLines)
            .Where(static line => line.Level is LogLevel.Error or LogLevel.Exception)
            .Select(static line => line.Text.Split('\n')[0]));
        _readLines = Host.Log.Count;
    }

    /// <summary>Nobody is reminded at the hour of another learner, not even while the program is closed.</summary>
    private void CheckReminders()
    {
        var chosen = Model.NotificationData.ReminderDays is null ? 0 : Model.NotificationData.ReminderTime;
        // A wrong hour is a fault even offline. Having none although one was chosen is accepted
        // offline, where the setting may not have arrived yet.
        if (chosen != 0 && chosen != Present.ReminderHour || chosen != Present.ReminderHour && !Cloud.SimulatesOffline)
            Fail($"{Present.Name} has reminders at {chosen} instead of {Present.ReminderHour}.");
        for (var i = 0; i < 600 && !IsScheduled(); i++)
            Host.StepWithoutDrawing();
        if (!IsScheduled())
            Fail($"{Present.Name} has reminders at {chosen}, but the system starts \"{Host.WeeklyStartText}\".");

        // The space after the number matters: without it, hour 1 would also be found in a start
        // for hour 12.
        bool IsScheduled() => chosen == 0 ? Host.WeeklyStartText == ""
            : Host.WeeklyStartText?.Contains($"--remind {chosen} ", StringComparison.Ordinal) == true;
    }

    /// <summary>A completed module and its reward are saved together, however the program ends.</summary>
    private void CheckRewards()
    {
        var modules = Model.ContentVisits.CollectionsCompleted.Count(
            static module => module.Value == CompletionState.Completed);
        var rewards = Model.ProgressionData.ProgressionEvents.Values.Count(static done => done.progressionSubtype
            is ProgressionSubtype.CompleteModuleChords or ProgressionSubtype.CompleteModuleSkill);
        // More rewards than completed modules are accepted; fewer mean that a module was saved
        // without its reward.
        if (rewards < modules)
            Fail($"{Present.Name} has completed {modules} modules, and has {rewards} rewards.");
    }

    /// <summary>Everybody finds the tasks of today, whoever was here before, and however long the program was
    /// open.</summary>
    private void CheckToday()
    {
        for (var i = 0; i < 1200 && !HasTasks(); i++)
        {
            Host.StepWithoutDrawing();
            Thread.Sleep(1);
        }

        if (!HasTasks())
        {
            Fail($"Today {Present.Name} has the practice of {Model.PracticeSessionData.CurrentPracticeSession.Timestamp}"
                + $" and {Model.DailyChallengeData.Objectives.Count} chests of {Model.DailyChallengeData.ChallengeDate}.");
        }

        static bool HasTasks()
        {
            // Taken anew at each attempt from the simulated local clock, which decides when a new
            // day begins.
            var today = Stage.Running.Clock.LocalNow.Date;
            return Model.PracticeSessionData.CurrentPracticeSession.Timestamp.Date == today
                && Model.DailyChallengeData is { Objectives.Count: 3 } challenge && challenge.ChallengeDate.Date == today;
        }
    }

    /// <summary>
    /// Collects the names from the four places where Practise puts them. The prefix leaves out
    /// entries such as lessons, which belong to no particular learner by name.
    /// </summary>
    private static List<string> Seen() =>
    [
        .. Model.ProgressionData.ProgressionEvents.Values.Select(static done => done.id)
            .Concat(Model.MySongs.Playlists.Values.Select(static list => list.name))
            .Concat(Model.MySongs.Favourites.Keys)
            .Concat(Model.ChordHistory.HistoryDatapoints.Select(static played => played.songId))
            .Where(static thing => thing.StartsWith("Learner", StringComparison.Ordinal)),
    ];

    private void Note(string step)
    {
        _latest.Enqueue(step);
        if (_latest.Count > RememberedSteps)
            _latest.Dequeue();
    }

    /// <summary>
    /// Ends the run. The message holds the step number and the remembered steps, oldest first.
    /// </summary>
    private void Fail(string fault) =>
        throw new InvalidOperationException($"Step {Steps}: {fault}\n  {string.Join("\n  ", _latest)}");
}
