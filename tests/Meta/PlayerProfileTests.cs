/*
 * Checks the player profile through the game's own buttons: choosing an avatar, the portrait
 * pictures behind the avatars, and the player's name. Tests that need an unlocked avatar first
 * call StartSecondMakeover, which puts the first character's makeover in the past. Where a value
 * has to outlast the session, the test crashes or restarts the game and then reads it again
 * through User or Game.GameRoot. Typed text is queued on the keyboard and needs a moment of game
 * time before the text field has it.
 */
namespace Tests.MetaTests;

public class PlayerProfileTests : MakeoverTestBase
{
    /// <summary>
    /// These ids are also the names of the avatar nodes, so the same constant is tapped in the grid
    /// and, for a chosen avatar, compared with SelectedAvatarIconID.
    /// </summary>
    private const string AvatarIdOfFirstCharacter = "character_1",
        AvatarIdOfLockedCharacter = "character_2",
        DefaultAvatarId = "character_orlan";
    private const string PortraitFile = $"Portraits/{AvatarIdOfFirstCharacter}.png";

    private const int LevelOfFirstCharacter = 1,
        LevelOfSecondCharacter = 2;
    private const int SecondsUntilNewAvatarIsUnlocked = 2;

    /// <summary>The first character is then finished and can be used as an avatar.</summary>
    private void StartSecondMakeover() => StartMakeoverAtTask(LevelOfSecondCharacter, completedTaskCount: 0);

    [Fact]
    public void TheProfileShowsThePlayerLevelAndItsXP()
    {
        StartSecondMakeover();
        Tap("AvatarButton");
        var profile = PopupManager.FindActivePopup<PlayerProfilePopup>()!;
        Assert.Equal($"{User.Level}", profile.PlayerLevelText.Text);
        Assert.Equal($"{User.LevelXP}/{XpBars.GetCurrentLevelRow(User)!.TotalXP}", profile.PlayerLevelProgressBar.ProgressText!.Text);
    }

    [Fact]
    public void TheCopyButtonOfTheProfileCopiesThePlayerId()
    {
        Tap("AvatarButton");
        PopupManager.FindActivePopup<PlayerProfilePopup>()!.OnCopyUserIdClicked();
        Assert.Equal(Installation.DeviceId, Device.Clipboard);
    }

    [Fact]
    public void TheProfileHasRoomForTwoRowsOfAvatars()
    {
        StartSecondMakeover();
        Tap("AvatarButton");
        Game.RunFor(SecondsUntilNewAvatarIsUnlocked);
        // The height is checked from both sides: below 400 a second row would not fit, and above
        // the parent's height the grid would stick out of its container.
        const int HeightOfTwoRows = 400;
        var avatars = HeadlessEngine.FindVisibleNode("AvatarGrid")!;
        var availableHeight = avatars.Parent!.Size.Y;
        Assert.InRange(avatars.Size.Y, HeightOfTwoRows, availableHeight);
    }

    [Fact]
    public void AChosenAvatarIsUsedOnlyAfterATapOnTheSaveButton()
    {
        StartSecondMakeover();
        Tap("AvatarButton", AvatarIdOfFirstCharacter);
        // Leaves the profile without a tap on the save button, so the selection made there has to
        // be lost.
        PressEscape();
        Assert.Equal(DefaultAvatarId, User.AvatarEntity!.SelectedAvatarIconID);

        Tap("AvatarButton", AvatarIdOfFirstCharacter, "SaveButton");
        AssertAvatarShowsPortrait(Game.GameRoot.AvatarPortraitController.GetPortrait(LevelOfFirstCharacter));
        // The check after the crash reads the avatar from the reloaded save, which shows that the
        // save button stored it and did not just change the picture on screen.
        SimulateCrashAndGoHome();
        Assert.Equal(AvatarIdOfFirstCharacter, User.AvatarEntity!.SelectedAvatarIconID);
    }

    [Fact]
    public void ThePlayerCanReturnToTheDefaultAvatar()
    {
        StartSecondMakeover();
        // Another avatar is saved first. Otherwise the default would be selected from the start,
        // and the test would pass without any change.
        Tap("AvatarButton", AvatarIdOfFirstCharacter, "SaveButton");
        Tap("AvatarButton", DefaultAvatarId, "SaveButton");
        Assert.Equal(DefaultAvatarId, User.AvatarEntity!.SelectedAvatarIconID);
        AssertAvatarShowsPortrait(Game.GameRoot.AvatarPortraitController.GetPortrait(DefaultAvatarId));
    }

    /// <summary>The profile marks avatars as new if they were unlocked after the saved character.</summary>
    [Fact]
    public void OpeningTheProfileSavesWhichCharacterIsTheFirstUnfinishedOne()
    {
        StartSecondMakeover();
        // Opening the profile is enough here: nothing is chosen or saved by button, yet level 2
        // must be found after the crash.
        Tap("AvatarButton");
        SimulateCrashAndGoHome();
        Assert.Equal(LevelOfSecondCharacter, User.AvatarEntity!.LastShownAvatarIconLevel);
    }

    [Fact]
    public void ACharacterWhoseMakeoverIsNotFinishedCannotBeChosenAsAvatar()
    {
        StartSecondMakeover();
        // The second tap goes to the locked avatar and must leave the selection where the first
        // tap put it. Assert.Single then fails both when no frame is active and when two are.
        Tap("AvatarButton", AvatarIdOfFirstCharacter, AvatarIdOfLockedCharacter);
        var chosen = Node.Root.GetComponentsInChildren<AvatarIcon>().Where(icon => icon.SelectionFrame.Active);
        Assert.Equal(AvatarIdOfFirstCharacter, Assert.Single(chosen).Node.Name);
    }

    [Fact]
    public void TheAvatarShowsTheNewOutfitOfItsCharacter()
    {
        StartSecondMakeover();
        Tap("AvatarButton", AvatarIdOfFirstCharacter, "SaveButton");
        // Fetched before the outfit changes, but turned into PNG bytes only afterwards. The
        // comparison therefore relies on the old sprite keeping its old picture when the new
        // portrait is drawn.
        var oldPortrait = Game.GameRoot.AvatarPortraitController.GetPortrait(LevelOfFirstCharacter);
        VisitFirstCharacterAndChangeHerOutfit();
        PressEscape();
        var newPortrait = Game.GameRoot.AvatarPortraitController.GetPortrait(LevelOfFirstCharacter);
        Assert.NotEqual(oldPortrait.Sprite!.ToPng(), newPortrait.Sprite!.ToPng());
        AssertAvatarShowsPortrait(newPortrait);
    }

    /// <summary>
    /// Compares references, not pixels: the image on screen must use the very sprite of the given
    /// portrait, so an equal copy would fail.
    /// </summary>
    private static void AssertAvatarShowsPortrait(AvatarPortraitController.CachedPortrait portrait) =>
        Assert.Same(portrait.Sprite, HeadlessEngine.FindVisibleNode("AvatarImage")!.GetComponent<Picture>()!.Sprite);

    [Fact]
    public void TheLastCharacterCanBeAnAvatarWhenHerMakeoverIsFinished()
    {
        // The count serves as a level because levels start at 1. With five characters, the last
        // one would have level 5 and the id character_5.
        var last = CurrentGame.MainBoardData.MakeoverData.Characters.Count;
        const int TasksPerCharacter = 10;
        StartMakeoverAtTask(last, TasksPerCharacter);
        MakeoverSave.WaitingNewCharacter = true;
        // So far, the last character was only a locked avatar.
        User.AvatarEntity!.LastShownAvatarIconLevel = last;

        Tap("AvatarButton");
        Game.RunFor(SecondsUntilNewAvatarIsUnlocked);
        Tap($"character_{last}", "SaveButton");

        Assert.Equal($"character_{last}", User.AvatarEntity!.SelectedAvatarIconID);
    }

    [Fact]
    public void ThePortraitOfACharacterChangesWithHerMakeover()
    {
        StartMakeoverAtTask(LevelOfFirstCharacter, completedTaskCount: 0);
        // Must be read before the payment, which overwrites the file. The arrays are compared byte
        // by byte.
        var portraitAtStart = PlayerDataFiles.ReadBytes(PortraitFile)!;
        Tap("TaskButton", "PayButton");
        Assert.NotEqual(portraitAtStart, PlayerDataFiles.ReadBytes(PortraitFile));
        // The portrait does not wait for another attempt.
        Assert.Empty(User.AvatarEntity!.WaitingPortraitScreenShots);
    }

    [Fact]
    public void TheNextMakeoverDoesNotResetThePortraitOfTheFinishedCharacter()
    {
        StartMakeoverAtTask(LevelOfFirstCharacter, completedTaskCount: 0);
        var portraitAtStart = PlayerDataFiles.ReadBytes(PortraitFile)!;
        StartSecondMakeover();
        // Gives a late rewrite of the file time to happen, so that the check below would notice
        // it.
        Game.RunFor(1);
        // A reset would bring back the portrait from before the makeover.
        Assert.NotEqual(portraitAtStart, PlayerDataFiles.ReadBytes(PortraitFile));
    }

    [Fact]
    public void APortraitWhoseFileIsDamagedIsDrawnAgain()
    {
        StartSecondMakeover();
        Game.RunFor(1);
        // The text is no valid PNG, and the restart makes the game load its portraits afresh.
        // Afterwards both the sprite in memory and the file itself must be usable again.
        PlayerDataFiles.WriteText(PortraitFile, "no picture");
        Game.Restart();
        Assert.NotNull(Game.GameRoot.AvatarPortraitController.GetPortrait(LevelOfFirstCharacter).Sprite);
        Assert.NotNull(Sprite.CreateFromPng(PlayerDataFiles.ReadBytes(PortraitFile)!));
    }

    [Fact]
    public void OnlyACharacterWhoseMakeoverHasNotBegunHasHerDefaultPortrait()
    {
        const int LaterCharacter = LevelOfSecondCharacter + 1;
        StartSecondMakeover();
        Game.RunFor(1);
        Game.Restart();
        var portraits = Game.GameRoot.AvatarPortraitController;
        Assert.False(portraits.GetPortrait(LevelOfFirstCharacter).IsDefault);
        // The second character already counts as begun, although none of her tasks is done. Only
        // the third, whose turn has not come, keeps the default.
        Assert.False(portraits.GetPortrait(LevelOfSecondCharacter).IsDefault);
        Assert.True(portraits.GetPortrait(LaterCharacter).IsDefault);
    }

    [Fact]
    public void ATypedNameIsShortenedTo20Characters()
    {
        // The name has 22 characters, so the last two, "43", are cut off.
        TypeNameInProfile("Rosie-the-Riveter_1943");
        Tap("SaveButton");
        SimulateCrashAndGoHome();
        Assert.Equal("Rosie-the-Riveter_19", Game.GameRoot.BackendAccountController.LeaderboardEntity.display_name);
    }

    /// <summary>
    /// Expects the home screen. Enter ends the text input but leaves the profile open, so the
    /// caller still has to tap the save button.
    /// </summary>
    private void TypeNameInProfile(string name)
    {
        Tap("AvatarButton", "TextField");
        Keyboard.QueueInput(name);
        Game.RunFor(0.1f);
        Game.PressKey(Key.Enter);
        Assert.False(Keyboard.IsTextInputActive);
    }

    [Fact]
    public void AnInvalidNameDoesNotReplaceTheValidNameThatWasTypedBefore()
    {
        TypeNameInProfile("Rosie");
        // Turns "Rosie" into "Rosi!", which is still in the field when the save button is tapped.
        // The saved name must be the last valid one, not the shortened "Rosi".
        ReplaceLastCharacterByExclamationMark();
        Tap("SaveButton");
        SimulateCrashAndGoHome();
        Assert.Equal("Rosie", Game.GameRoot.BackendAccountController.LeaderboardEntity.display_name);

        void ReplaceLastCharacterByExclamationMark()
        {
            Tap("TextField");
            Game.PressKey(Key.Backspace);
            Keyboard.QueueInput("!");
            Game.RunFor(0.1f);
        }
    }

    /// <summary>The second name belongs to somebody on the leaderboard.</summary>
    public static TheoryData<string, string> RefusedNames =>
        new() { { "Anna M", "key_unsupported_chars" }, { "Amara_Whisk", "key_username_already_taken" } };

    [Theory]
    [MemberData(nameof(RefusedNames))]
    public void ARefusedNameStaysInTheProfileWithTheReasonUntilThePlayerTypes(string name, string reason)
    {
        var profile = TryToSaveRefusedName(name);
        var field = profile.NicknameField.TextField;
        Assert.Equal(name, field.Text);
        Assert.Equal(Localizer.GetText(reason), HeadlessEngine.FindVisibleNode("Reason")!.GetComponentInChildren<Label>()!.Text);

        // The field is not tapped again: after the refusal it must still have the input, so "Anna
        // M" becomes "Anna M-".
        Keyboard.QueueInput("-");
        Game.RunFor(0.1f);
        Assert.Equal($"{name}-", field.Text);
        Game.RunUntil(() => !IsVisible("Reason"), 1);
    }

    [Theory]
    [MemberData(nameof(RefusedNames))]
    public void ClosingTheProfileDropsARefusedNameAndShowsTheReasonAsToast(string name, string reason)
    {
        var profile = TryToSaveRefusedName(name);
        // Afterwards the field holds the refused name again, but the reason is hidden, so the
        // toast is what tells the player why the name was dropped.
        TypeAndDeleteCharacterToHideReason();
        Game.Tap("PlayerProfilePopup/CloseButton");
        Game.RunUntil(() => GetToastTexts().Contains(Localizer.GetText(reason)), 5);
        Assert.True(profile.IsDestroyed);
        Assert.True(Game.GameRoot.BackendAccountController.HasTemporaryPlayerName);

        void TypeAndDeleteCharacterToHideReason()
        {
            Keyboard.QueueInput("-");
            Game.RunFor(0.1f);
            Game.RunUntil(() => !IsVisible("Reason"), 1);
            Game.PressKey(Key.Backspace);
        }
    }

    [Theory]
    [InlineData("Anna M")]
    [InlineData("Amara_Whisk")]
    public void TheChosenAvatarIsSavedEvenIfTheNameIsRefused(string refusedName)
    {
        // No makeover is set up here, so this avatar has to be available without a finished
        // character.
        const string ChosenAvatarId = "character_jin";
        TryToSaveRefusedName(refusedName, ChosenAvatarId);
        Assert.Equal(ChosenAvatarId, User.AvatarEntity!.SelectedAvatarIconID);
    }

    /// <summary>
    /// Expects the home screen, and returns the profile still open with the refused name in its
    /// field. An avatar is tapped in any case; a test that does not care about it selects the
    /// default one.
    /// </summary>
    private PlayerProfilePopup TryToSaveRefusedName(string name, string avatarId = DefaultAvatarId)
    {
        Tap("AvatarButton", avatarId, "TextField");
        Keyboard.QueueInput(name);
        Game.RunFor(0.1f);
        // Jobs run on other threads only while the name is being saved. The switch goes back once
        // the reason is visible and the game accepts input, so the rest of the test runs as
        // before.
        Game.RunsJobsOnOtherThreads = true;
        Tap("SaveButton");
        Game.RunUntil(() => Game.AcceptsInput && IsVisible("Reason"), 60);
        Game.RunsJobsOnOtherThreads = false;
        return PopupManager.FindActivePopup<PlayerProfilePopup>()!;
    }

    private static IEnumerable<string> GetToastTexts() =>
        Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true).Select(toast => toast.Text.Text);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheNamePopupTrimsTheNameAndStaysOpenUntilItIsLongEnough(bool isConfirmedWithEnterKey)
    {
        var names = Game.GameRoot.BackendAccountController;
        PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(names), isAutomatic: true);
        WaitUntilIdle();
        // A name needs two characters, and the space does not count.
        TypeAndConfirm(" J");
        Assert.Equal(nameof(ChangeNamePopup), Game.PopupName);
        // The first letter is still in the text field.
        TypeAndConfirm("o ");
        Assert.Equal("none", Game.PopupName);
        Assert.Equal("Jo", names.LeaderboardEntity.display_name);

        // Adds to what the field already holds: " J" counts as one character and is refused, then
        // "o " completes it to "Jo" once the outer spaces are trimmed. Both ways of confirming
        // must give the same result.
        void TypeAndConfirm(string text)
        {
            Keyboard.QueueInput(text);
            Game.RunFor(0.1f);
            if (isConfirmedWithEnterKey)
                Game.PressKey(Key.Enter);
            else
                Tap("DoneButton");
            WaitUntilIdle();
        }
    }
}
