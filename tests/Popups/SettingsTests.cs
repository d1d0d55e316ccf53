/*
 * Tests the settings popup and the popups reached from it: sound, music, reminders, support mail,
 * language and quitting. Most tests open it with OpenSettings, tap buttons by name and check the
 * effect on the game, the device or the screen. Where a choice must last, the game is restarted or
 * crashed in between, and the popup is opened again to see what was kept.
 */
using Tests.ScreensTests;

namespace Tests.PopupsTests;

public class SettingsTests : ScreenTestBase
{
    /// <summary>
    /// Looked up at each use, because a restart replaces the game root and a stored player would
    /// belong to the old one.
    /// </summary>
    private MusicPlayer CurrentMusicPlayer => Game.GameRoot.SoundController.MusicPlayer;

    [Fact]
    public void SoundAndMusicStaySwitchedOffUntilThePlayerSwitchesThemOnAgain()
    {
        OpenSettings();
        Tap("MusicButton");
        // Ignores the sounds of the buttons pressed before.
        Game.GetSoundsSinceLastCall();
        // The button must already be silent for the tap that switches the sound off. In the other
        // direction, further below, the same tap must be heard.
        Tap("SoundButton");
        Assert.Empty(Game.GetSoundsSinceLastCall());
        Assert.True(CurrentMusicPlayer.IsMuted);

        Game.Restart();
        OpenSettings();
        Assert.True(IsVisible("SoundOffIcon"));
        Assert.True(IsVisible("MusicOffIcon"));
        // Covers the taps that opened the settings after the restart, so the stored choice must
        // apply before the first button is pressed.
        Assert.Empty(Game.GetSoundsSinceLastCall());
        Assert.True(CurrentMusicPlayer.IsMuted);

        Tap("SoundButton");
        Assert.Equal(["ButtonPress"], Game.GetSoundsSinceLastCall());
        Tap("MusicButton");
        Assert.False(CurrentMusicPlayer.IsMuted);
        const string MusicOfHomeScreen = "Meta";
        // Unmuting alone is not enough: the music of the current screen must also have been
        // requested.
        Assert.Equal(MusicOfHomeScreen, CurrentMusicPlayer.RequestedMusic?.Clip);
    }

    /// <summary>
    /// Checks the notifications that would really be scheduled and not just the icon, before and
    /// after the restart and once more after switching them on again.
    /// </summary>
    [Fact]
    public void RemindersStaySwitchedOffAfterARestart()
    {
        OpenSettings();
        Assert.NotEmpty(Game.ScheduleAndGetNotifications());
        Tap("ReminderButton");
        Assert.Empty(Game.ScheduleAndGetNotifications());

        Game.Restart();
        OpenSettings();
        Assert.True(IsVisible("ReminderOffIcon"));
        Assert.Empty(Game.ScheduleAndGetNotifications());
        Tap("ReminderButton");
        Assert.NotEmpty(Game.ScheduleAndGetNotifications());
    }

    /// <summary>
    /// The first restart reports true. The tap itself sends no report, and the second restart
    /// reports false, which makes exactly two.
    /// </summary>
    [Fact]
    public void EachStartOfTheGameReportsWhetherRemindersAreAllowed()
    {
        var reports = new RecordedBusEvents<AnalyticsEvents.NotificationPermissionChanged>();
        // The game sends this report only to an analytics service, which the journal replaces.
        Game.StartAnalyticsReportJournal();
        Game.Restart();
        OpenSettings();
        Tap("ReminderButton");
        Game.Restart();
        Assert.Equal([true, false], reports.Select(report => report.IsAllowed));
    }

    [Fact]
    public void TheCopyButtonCopiesThePlayerId()
    {
        OpenSettings();
        Tap("CopyButton");
        Assert.Equal(Installation.DeviceId, Device.Clipboard);
    }

    [Fact]
    public void TheSupportButtonOpensAMailWithThePlayerIdAndCopiesTheAddressOfTheSupport()
    {
        var mails = new List<string>();
        // Catches the address that would be opened, so no mail program starts and the text can be
        // checked.
        Device.UrlOpener = mails.Add;
        OpenSettings();
        Tap("SupportButton");
        const string EscapedSpace = "%20";
        // The escaped spaces on both sides make sure that the ID stands in the mail as a word of
        // its own.
        Assert.Contains($"{EscapedSpace}{Installation.DeviceId}{EscapedSpace}", Assert.Single(mails));
        // The player may have no mail program.
        Assert.Equal(AppSettings.Get("SupportEmail"), Device.Clipboard);
        Assert.EndsWith(Device.Clipboard, Game.GameRoot.Node.GetComponentInChildren<WarningText>()!.Text.Text);
    }

    [Fact]
    public void TheTenthTapOnTheTitleOpensASupportMailWithTheSave()
    {
        var mails = new List<string>();
        Device.UrlOpener = mails.Add;
        OpenSettings();
        // Nine taps must not yet write the save that is to be attached. The tenth writes it and
        // opens a single mail.
        for (var tap = 1; tap <= 9; tap++)
            Game.Tap("SettingsPopup/Ribbon");
        Assert.Null(PlayerDataFiles.ReadText(SupportMail.AttachedSavePath));
        Game.Tap("SettingsPopup/Ribbon");
        // The path is escaped inside the mail address and has to be decoded before it can be
        // compared.
        Assert.Contains(PlayerDataFiles.GetPath(SupportMail.AttachedSavePath), Uri.UnescapeDataString(Assert.Single(mails)));
    }

    [Fact]
    public void EscapeClosesTheGameOnlyIfThePlayerConfirmsIt()
    {
        const string StayButton = "QuitPopup/GreenButton",
            LeaveButton = "QuitPopup/CreamButton";
        // The test leaves the board first, so that Escape is pressed on the home screen, where it
        // asks whether to quit.
        Tap("HomeButton");
        PressEscapeAndAnswer(StayButton);
        Assert.False(App.IsQuitRequested);
        PressEscapeAndAnswer(LeaveButton);
        Assert.True(App.IsQuitRequested);

        void PressEscapeAndAnswer(string button)
        {
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            // Escape alone must only ask. This holds before either answer, so the quit request
            // checked at the end can only come from the leave button.
            Assert.False(App.IsQuitRequested);
            Game.Tap(button);
            Game.RunFor(1);
        }
    }

    [Fact]
    public void CancelingALanguageChangeKeepsTheOldLanguage()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("LanguageButtonsParent/fr");
        // Cancels only the confirmation. The list of languages stays open below it and must show
        // the check mark at the old language again.
        Tap("CancelButton");
        Assert.Equal("en", LocalizedTexts.CurrentLanguage);
        Assert.Equal(nameof(ChooseLanguagePopup), Game.PopupName);
        Assert.True(IsVisible("LanguageButtonsParent/en/CheckMark"));
        Assert.False(IsVisible("LanguageButtonsParent/fr/CheckMark"));
    }

    [Fact]
    public void TheOldLanguageStaysOnTheScreenUntilTheGameRestarts()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("LanguageButtonsParent/de");
        // One button is checked as an example. The restart replaces the game root.
        var (gameRootBeforeRestart, shownTexts) = (Game.GameRoot, new HashSet<string>());
        // Looks at the button after each frame, but only while the old game root is in place. The
        // set keeps each different text once, so a switch to German before the restart would add a
        // second entry.
        Game.FrameCompleted += () =>
        {
            if (Game.GameRoot == gameRootBeforeRestart)
                shownTexts.Add(GetText("CancelButton"));
        };
        Game.Tap("OkButton");
        WaitUntilIdle();
        Assert.Equal([LocalizedTexts.GetAllTexts("en")["key_cancel"]], shownTexts);
    }

    [Fact]
    public void ALanguageChangeLeavesNoEnglishText()
    {
        using var content = new ContentFolderCopy();
        var english = LocalizedTexts.GetAllTexts("en");
        // Must run before Korean is chosen, so that the game loads these texts and not the real
        // ones, which may lack a translation.
        TranslateAllTextsToKorean();
        var englishLabels = new HashSet<string>();
        OpenSettings();
        Tap("LanguageButton");
        Tap("LanguageButtonsParent/ko");

        Game.Tap("OkButton");
        // Added only after the tap on the OK button, because English is still right before it. It
        // stays active while the settings and the language list are opened again, so their labels
        // are checked too. Labels without a letter, such as numbers, are skipped.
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
        Assert.True(IsVisible("LanguageButtonsParent/ko/CheckMark"));
        Assert.False(IsVisible("LanguageButtonsParent/en/CheckMark"));

        // A Korean letter at the start makes each translation differ from the English text.
        void TranslateAllTextsToKorean() =>
            content.WriteFile(
                "texts/ko/zz.json",
                JsonUtils.TrySerialize(english.ToDictionary(text => text.Key, text => "한 " + text.Value))!
            );
    }

    [Fact]
    public void ACrashAfterALanguageChangeLosesNeitherTheLanguageNorTheBoard()
    {
        PutItemInMiddleCell(ItemCodes.HairLevel4);
        OpenSettings();
        Tap("LanguageButton");
        Tap("LanguageButtonsParent/ko");
        Game.Tap("OkButton");
        Game.RunUntil(() => Game.AcceptsInput && Game.PopupName == "none");
        // The game gets no chance to save on the way out, so both the language and the item must
        // have been written by the language change or before it.
        Game.SimulateCrash();
        Game.Start();
        Assert.Equal("ko", LocalizedTexts.CurrentLanguage);
        Assert.Equal(ItemCodes.HairLevel4, SavedItemInMiddleCell?.ToString());

        void PutItemInMiddleCell(string itemCode) => Game.PutItem(itemCode, 3, 4);
    }

    /// <summary>
    /// Works from the board as well as from the home screen, so tests can also call it right after
    /// a restart. The settings button is on the home screen, hence the detour.
    /// </summary>
    private void OpenSettings()
    {
        WaitUntilIdle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        Tap("SettingsButtonController");
    }
}
