using Tests.EngineTests;
using Tests.ScreensTests;

namespace Tests.PopupsTests;

public class SettingsTests : ScreenTest
{
    private MusicPlayer Music => Game.Master.SoundController.GameMusic;

    [Fact]
    public void TheSwitchesActAtOnceAndAreRemembered()
    {
        OpenSettings();
        Tap("MusicButton");
        Game.TakeSounds();
        Tap("SoundButton");
        Assert.Empty(Game.TakeSounds());
        Assert.True(Music.IsMuted);

        Game.Reopen();
        OpenSettings();
        Assert.True(Music.IsMuted && Sees("SoundIconDisabled") && Sees("MusicIconDisabled"));
        Assert.Empty(Game.TakeSounds());

        Tap("SoundButton");
        Assert.Equal(["ButtonPress"], Game.TakeSounds());
        Tap("MusicButton");
        Assert.Equal((false, "Meta"), (Music.IsMuted, Music.Tune?.Clip));
    }

    [Fact]
    public void RemindersCanBeSwitchedOff()
    {
        var answers = new Heard<ReportEvent.NotificationPermission>();
        Game.KeepJournal();
        Game.Reopen();
        OpenSettings();
        Assert.NotEmpty(Game.PlanReminders());
        Tap("ReminderButton");
        Assert.Empty(Game.PlanReminders());

        Game.Reopen();
        OpenSettings();
        Assert.True(Sees("RemindersDisabled"));
        Assert.Empty(Game.PlanReminders());
        Tap("ReminderButton");
        Assert.NotEmpty(Game.PlanReminders());
        Assert.Equal([true, false], answers.Select(answer => answer.IsAllowed));
    }

    [Fact]
    public void SupportGetsTheIdAndOnlyOnTheTenthPressOfTheTitleTheSave()
    {
        var mails = new List<string>();
        Device.AddressOpener = mails.Add;
        OpenSettings();

        Tap("CopyButton");
        Assert.Equal(MasterController.GetDeviceUniqueIdentifier(), Device.Clipboard);
        Tap("SupportButton");
        Assert.Contains($"%20{MasterController.GetDeviceUniqueIdentifier()}%20", Assert.Single(mails));
        // Perhaps no mail program answers.
        Assert.Equal(Settings.Get("SupportEmail"), Device.Clipboard);
        Assert.EndsWith(Device.Clipboard, Game.Master.Node.GetInChildren<WarningText>()!.Text.Text);

        for (var press = 0; press < 9; press++)
            Game.Tap("SettingsPopup/Ribbon");
        Assert.Null(DataFiles.ReadText(SupportMail.SaveFileName));
        Game.Tap("SettingsPopup/Ribbon");
        Assert.Contains(DataFiles.PathOf(SupportMail.SaveFileName), Uri.UnescapeDataString(mails[1]));
    }

    [Fact]
    public void SheLeavesTheGameWhenSheHasSaidSoTwice()
    {
        Tap("HomeButton");
        foreach (var button in new[] { "GreenButton", "CreamButton" })
        {
            Game.PressKey(Key.Escape);
            Settle();
            Assert.False(App.QuitRequested);
            Game.Tap($"QuitPopup/{button}");
            Game.Step(1);
        }
        Assert.True(App.QuitRequested);
    }

    [Fact]
    public void CancellingKeepsTheLanguage()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/fr");
        Tap("CancelButton");
        Assert.Equal(("en", nameof(ChooseLanguagePopup)), (LocalizedTexts.Language, Game.PopupName));
        Assert.True(Sees("Languages/en/Tick") && !Sees("Languages/fr/Tick"));
    }

    [Fact]
    public void TheGameThatEndsSpeaksItsLanguageToTheLastFrame()
    {
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/de");
        var (game, words) = (Game.Master, new HashSet<string>());
        Game.AfterFrame += () =>
        {
            if (Game.Master == game)
                words.Add(TextOf("CancelButton"));
        };
        Game.Tap("OkButton");
        Settle();
        Assert.Equal([LocalizedTexts.Table("en")["key_cancel"]], words);
    }

    [Fact]
    public void AfterAChangeOfLanguageNoEnglishIsLeftInView()
    {
        using var content = new ContentCopy();
        var english = LocalizedTexts.Table("en");
        content.Write("texts/ko/zz.json", JsonUtils.GetJsonString(english.ToDictionary(text => text.Key, text => "한 " + text.Value))!);
        var stale = new HashSet<string>();
        Game.Put("12_4", 3, 4);
        OpenSettings();
        Tap("LanguageButton");
        Tap("Languages/ko");

        Game.Tap("OkButton");
        Game.AfterFrame += () =>
            stale.UnionWith(
                Node.Root.GetAllInChildren<Label>(activeOnly: true)
                    .Where(label => label.Text.Any(char.IsLetter) && english.Values.Contains(label.Text))
                    .Select(label => label.Node.Path)
            );
        Game.StepUntil(() => Game.TakesInput && Game.PopupName == "none");
        OpenSettings();
        Tap("LanguageButton");

        Assert.Empty(stale);
        Assert.True(Sees("Languages/ko/Tick") && !Sees("Languages/en/Tick"));
        Game.Kill();
        Game.Start();
        Assert.Equal(("ko", "12_4"), (LocalizedTexts.Language, SavedMiddle?.ToString()));
    }

    private void OpenSettings()
    {
        Settle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        Tap("SettingsButtonController");
    }
}
