using Tests.EngineTests;
using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>The switches, the language, the support mail and the question before the game is closed.</summary>
public class SettingsTests : ScreenTestBase
{
    private MusicPlayer Music => Game.Master.SoundController.GameMusic;

    [Fact]
    public void SwitchingSoundAndMusicOffWorksAtOnceAndAfterARestart()
    {
        OpenSettings();
        Tap("MusicButton");
        Game.TakePlayedSounds();
        Tap("SoundButton");
        Assert.Empty(Game.TakePlayedSounds());
        Assert.True(Music.IsMuted);

        Game.Restart();
        OpenSettings();
        Assert.True(Music.IsMuted && IsVisible("SoundOffIcon") && IsVisible("MusicOffIcon"));
        Assert.Empty(Game.TakePlayedSounds());

        Tap("SoundButton");
        Assert.Equal(["ButtonPress"], Game.TakePlayedSounds());
        Tap("MusicButton");
        Assert.Equal((false, "Meta"), (Music.IsMuted, Music.RequestedMusic?.Clip));
    }

    [Fact]
    public void RemindersStayOffAfterARestartUntilTheyAreSwitchedOn()
    {
        var answers = new RecordedEvents<ReportEvents.NotificationPermissionChanged>();
        Game.StartReportJournal();
        Game.Restart();
        OpenSettings();
        Assert.NotEmpty(Game.ScheduleAndGetReminders());
        Tap("ReminderButton");
        Assert.Empty(Game.ScheduleAndGetReminders());

        Game.Restart();
        OpenSettings();
        Assert.True(IsVisible("ReminderOffIcon"));
        Assert.Empty(Game.ScheduleAndGetReminders());
        Tap("ReminderButton");
        Assert.NotEmpty(Game.ScheduleAndGetReminders());
        Assert.Equal([true, false], answers.Select(answer => answer.IsAllowed));
    }

    [Fact]
    public void TheSupportMailContainsThePlayerIdAndTheSaveOnlyAfterTenTapsOnTheTitle()
    {
        var mails = new List<string>();
        Device.UrlOpener = mails.Add;
        OpenSettings();

        Tap("CopyButton");
        Assert.Equal(MasterController.GetDeviceUniqueIdentifier(), Device.Clipboard);
        Tap("SupportButton");
        Assert.Contains($"%20{MasterController.GetDeviceUniqueIdentifier()}%20", Assert.Single(mails));
        // The player may have no mail program, so the address is copied as well.
        Assert.Equal(Settings.Get("SupportEmail"), Device.Clipboard);
        Assert.EndsWith(Device.Clipboard, Game.Master.Node.GetComponentInChildren<WarningText>()!.Text.Text);

        for (var press = 0; press < 9; press++)
            Game.Tap("SettingsPopup/Ribbon");
        Assert.Null(DataFiles.ReadText(SupportMail.SaveFileName));
        Game.Tap("SettingsPopup/Ribbon");
        Assert.Contains(DataFiles.GetPath(SupportMail.SaveFileName), Uri.UnescapeDataString(mails[1]));
    }

    [Fact]
    public void TheGameClosesOnlyAfterASecondConfirmation()
    {
        Tap("HomeButton");
        foreach (var button in new[] { "GreenButton", "CreamButton" })
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Assert.False(App.IsQuitRequested);
            Game.Tap($"QuitPopup/{button}");
            Game.RunFor(1);
        }
        Assert.True(App.IsQuitRequested);
    }

    [Fact]
    public void CancellingAChangeOfLanguageKeepsTheOldOne()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/fr");
        Tap("CancelButton");
        Assert.Equal(("en", nameof(ChooseLanguagePopup)), (LocalizedTexts.Language, Game.PopupName));
        Assert.True(IsVisible("Languages/en/CheckMark") && !IsVisible("Languages/fr/CheckMark"));
    }

    [Fact]
    public void TheOldLanguageStaysOnTheScreenUntilTheGameRestarts()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/de");
        var (oldGame, shownTexts) = (Game.Master, new HashSet<string>());
        Game.FrameCompleted += () =>
        {
            if (Game.Master == oldGame)
                shownTexts.Add(GetText("CancelButton"));
        };
        Game.Tap("OkButton");
        WaitUntilIdle();
        Assert.Equal([LocalizedTexts.GetTexts("en")["key_cancel"]], shownTexts);
    }

    [Fact]
    public void AfterAChangeOfLanguageNoEnglishTextIsLeftAndTheBoardIsKept()
    {
        using var content = new ContentCopy();
        var english = LocalizedTexts.GetTexts("en");
        content.Write("texts/ko/zz.json", JsonUtils.TrySerialize(english.ToDictionary(text => text.Key, text => "한 " + text.Value))!);
        var englishLabels = new HashSet<string>();
        const string Hairbrush = "12_4";
        Game.PutItem(Hairbrush, 3, 4);
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/ko");

        Game.Tap("OkButton");
        Game.FrameCompleted += () =>
            englishLabels.UnionWith(
                Node.Root.GetComponentsInChildren<Label>(activeOnly: true)
                    .Where(label => label.Text.Any(char.IsLetter) && english.Values.Contains(label.Text))
                    .Select(label => label.Node.Path)
            );
        Game.RunUntil(() => Game.AcceptsInput && Game.PopupName == "none");
        OpenSettings();
        Tap("LanguageButton");

        Assert.Empty(englishLabels);
        Assert.True(IsVisible("Languages/ko/CheckMark") && !IsVisible("Languages/en/CheckMark"));
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal(("ko", Hairbrush), (LocalizedTexts.Language, SavedItemInMiddleCell?.ToString()));
    }

    private void OpenSettings()
    {
        WaitUntilIdle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        Tap("SettingsButtonController");
    }
}
