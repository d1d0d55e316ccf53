namespace Tests.MetaTests;

public class PlayerProfileTests : MakeoverTestBase
{
    private const string FirstCharacter = "character_1",
        LockedCharacter = "character_2",
        DefaultAvatar = "character_orlan";
    private const string PortraitFile = "Portraits/character_1.png";

    [Fact]
    public void TheProfileShowsTheLevelAndCopiesThePlayerId()
    {
        StartMakeoverAt(2, 0);
        Tap("AvatarButton");
        Game.RunFor(1.5f);
        // The avatars fill two rows, for which the popup must have room.
        var faces = HeadlessEngine.FindVisibleNode("AvatarGrid")!;
        Assert.InRange(faces.Size.Y, 400, faces.Parent!.Size.Y);
        var (profile, xp) = (PopupManager.FindActivePopup<AvatarPopup>()!, XpBars.GetCurrentLevel(User)!.TotalXP);
        Assert.Equal(($"{User.Level}", $"{User.LevelXP}/{xp}"), (profile.LevelText.Text, profile.LevelProgressBar.ProgressText!.Text));
        profile.OnCopyUserIdClicked();
        Assert.Equal(MasterController.GetDeviceUniqueIdentifier(), Device.Clipboard);
    }

    [Fact]
    public void OnlyAFinishedCharacterCanBeChosenAsAvatarAndTheChoiceNeedsSaving()
    {
        StartMakeoverAt(2, 0);
        Tap("AvatarButton", FirstCharacter);
        PressEscape();
        Assert.Equal(DefaultAvatar, User.AvatarEntity!.SelectedAvatarIconID);

        Tap("AvatarButton", FirstCharacter, LockedCharacter);
        var chosen = Node.Root.GetComponentsInChildren<AvatarIcon>().Where(icon => icon.SelectedFrame.Active);
        Assert.Equal(FirstCharacter, Assert.Single(chosen).Node.Name);
        Tap("SaveButton");
        Assert.Same(
            Game.Master.AvatarPortraitController.GetPortrait(1).Sprite,
            HeadlessEngine.FindVisibleNode("AvatarImage")!.GetComponent<Picture>()!.Sprite
        );

        // The avatar shows the new outfit of its character.
        Tap("CharacterCollectionButton", "Card1/VisitButton", "CharacterEditScreen/Task3", "Option1", "ApplyOptionButton");
        PressEscape();
        Assert.Same(
            Game.Master.AvatarPortraitController.GetPortrait(1).Sprite,
            HeadlessEngine.FindVisibleNode("AvatarImage")!.GetComponent<Picture>()!.Sprite
        );
        Crash();
        Assert.Equal((FirstCharacter, 2), (User.AvatarEntity!.SelectedAvatarIconID, User.AvatarEntity.LastShownAvatarIconLevel));
        Tap("AvatarButton", DefaultAvatar, "SaveButton");
        Assert.Equal(DefaultAvatar, User.AvatarEntity.SelectedAvatarIconID);
        Assert.Same(
            Game.Master.AvatarPortraitController.GetPortrait(DefaultAvatar).Sprite,
            HeadlessEngine.FindVisibleNode("AvatarImage")!.GetComponent<Picture>()!.Sprite
        );
    }

    [Fact]
    public void TheLastCharacterCanBeAnAvatarWhenHerMakeoverIsFinished()
    {
        var last = Game.Master.MainBoardData.MetaData.Characters.Count;
        StartMakeoverAt(last, 99);
        Meta.WaitingNewCharacter = true;
        User.AvatarEntity!.LastShownAvatarIconLevel = last;

        Tap("AvatarButton");
        Game.RunFor(2);
        Tap($"character_{last}", "SaveButton");

        Assert.Equal($"character_{last}", User.AvatarEntity!.SelectedAvatarIconID);
    }

    [Fact]
    public void ThePortraitChangesWithTheMakeoverAndADamagedFileIsDrawnAgain()
    {
        StartMakeoverAt(1, 0);
        var before = DataFiles.ReadBytes(PortraitFile)!;
        Tap("TaskButton", "PayButton");
        Assert.NotEqual(before, DataFiles.ReadBytes(PortraitFile));
        Assert.Empty(User.AvatarEntity!.WaitingPortraitScreenShots);

        StartMakeoverAt(2, 0);
        Game.RunFor(1);
        var finished = DataFiles.ReadBytes(PortraitFile)!;
        DataFiles.WriteText(PortraitFile, "no picture");
        Game.Restart();
        var portraits = Game.Master.AvatarPortraitController;
        Assert.NotNull(portraits.GetPortrait(1).Sprite);
        // Only a character whose makeover has not begun has her default portrait.
        Assert.Equal([false, false, true], Enumerable.Range(1, 3).Select(level => portraits.GetPortrait(level).IsDefault));
        Assert.NotNull(Sprite.CreateFromPng(DataFiles.ReadBytes(PortraitFile)!));
        Assert.NotEqual(before, finished);
    }

    [Fact]
    public void ATypedNameIsShortenedAndAnInvalidNameDoesNotReplaceIt()
    {
        Tap("AvatarButton", "TextField");
        Keyboard.QueueInput("Rosie-the-Riveter_1943");
        Game.RunFor(0.1f);
        Game.PressKey(Key.Enter);
        Assert.False(Keyboard.IsTextInputActive);
        Tap("TextField");
        Game.PressKey(Key.Backspace);
        Keyboard.QueueInput("!");
        Game.RunFor(0.1f);
        Tap("SaveButton");
        Crash();
        Assert.Equal("Rosie-the-Riveter_19", Game.Master.LeaderboardController.LeaderboardEntity.display_name);
    }

    /// <summary>The second name belongs to somebody on the leaderboard, whose server responds some frames later.</summary>
    [Theory]
    [InlineData("Anna M", "key_unsupported_chars")]
    [InlineData("Amara_Whisk", "key_username_already_taken")]
    public void ARefusedNameStaysInTheOpenProfileAndTheReasonIsShown(string name, string reason)
    {
        Tap("AvatarButton", "character_jin", "TextField");
        Keyboard.QueueInput(name);
        Game.RunFor(0.1f);
        Game.RunsJobsOnOtherThreads = true;
        Tap("SaveButton");
        Game.RunUntil(() => Game.AcceptsInput && IsVisible("Reason"), 60);
        Game.RunsJobsOnOtherThreads = false;
        var profile = PopupManager.FindActivePopup<AvatarPopup>()!;
        var field = profile.NicknameField.TextField;
        Assert.Equal(name, field.Text);
        Assert.Equal(Localizer.GetText(reason), HeadlessEngine.FindVisibleNode("Reason")!.GetComponentInChildren<Label>()!.Text);
        Assert.Equal("character_jin", User.AvatarEntity!.SelectedAvatarIconID);

        // Typing hides the reason. If the player closes the profile with the refused name, a toast shows the reason again.
        Keyboard.QueueInput("-");
        Game.RunFor(0.1f);
        Assert.Equal($"{name}-", field.Text);
        Game.RunUntil(() => !IsVisible("Reason"), 1);
        Game.PressKey(Key.Backspace);
        Game.Tap("AvatarPopup/CloseButton");
        Game.RunUntil(() => GetToastTexts().Contains(Localizer.GetText(reason)), 5);
        Assert.True(profile.IsDestroyed);
        Assert.True(Game.Master.LeaderboardController.HasTemporaryName);
    }

    private static IEnumerable<string> GetToastTexts() =>
        Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true).Select(toast => toast.Text.Text);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheNamePopupTrimsTheNameAndStaysOpenUntilItIsValid(bool withEnter)
    {
        var names = Game.Master.LeaderboardController;
        PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(names), isAutomatic: true);
        WaitUntilIdle();
        foreach (var (typed, popup) in new[] { (" J", nameof(ChangeNamePopup)), ("o ", "none") })
        {
            Keyboard.QueueInput(typed);
            Game.RunFor(0.1f);
            if (withEnter)
                Game.PressKey(Key.Enter);
            else
                Tap("DoneButton");
            WaitUntilIdle();
            Assert.Equal(popup, Game.PopupName);
        }
        Assert.Equal("Jo", names.LeaderboardEntity.display_name);
    }
}
