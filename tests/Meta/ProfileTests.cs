/*
 * Plays the profile popup from the home screen: choosing an avatar, typing a name, and the
 * portrait files that picture the characters. The tests drive the game by taps, key presses and
 * stepped time, then compare what the screen shows with the saved user, the portrait cache and the
 * leaderboard entry. Arrange sets the current character and her number of finished tasks before
 * the popup is opened. Crash comes before an assertion where the result must have reached the save
 * and not just memory.
 */
namespace Tests.MetaTests;

public class ProfileTests : MakeoverTest
{
    private const string PortraitFile = "Portraits/character_1.png";

    [Fact]
    public void AFinishedCharacterCanBeSavedAsAvatarButNotTheOneInProgress()
    {
        // Character 2 is current with no task done, so character_1 is finished and can be chosen,
        // while character_2 is still locked.
        Arrange(2, 0);
        Tap("AvatarButton");
        Game.Step(1.5f);
        // The next character has begun a second row, for which the popup has kept room.
        var faces = HeadlessEngine.Visible("AvatarIconContentParent")!;
        Assert.InRange(faces.Size.Y, 400, faces.Parent!.Size.Y);
        var (profile, xp) = (PopupManager.GetActivePopup<AvatarPopup>()!, XpBars.CurrentLevel(User)!.TotalXP);
        Assert.Equal(($"{User.Level}", $"{User.LevelXP}/{xp}"), (profile.LevelText.Text, profile.LevelProgressBar.ProgressTextRatio!.Text));
        profile.CopyUserIDClick();
        Assert.Equal(MasterController.GetDeviceUniqueIdentifier(), Device.Clipboard);
        // Tapping an icon marks a choice, and SaveButton stores it. Leaving by Back drops the
        // choice, so the saved avatar is still character_orlan.
        Tap("character_1");
        Back();
        Assert.Equal("character_orlan", User.AvatarEntity!.SelectedAvatarIconID);

        Tap("AvatarButton", "character_1", "character_2");
        // She who is still locked was refused.
        var chosen = Node.Root.GetAllInChildren<AvatarIcon>().Where(icon => icon.AvatarIconSelectImage.Active);
        Assert.Equal("character_1", Assert.Single(chosen).Node.Name);
        Tap("SaveButton");
        // Assert.Same compares references: the home screen must show the very sprite held in the
        // portrait cache, not an equal picture. The check is repeated after the visit, when the
        // portrait has changed and a stale sprite would show.
        Assert.Same(
            Game.Master.AvatarPortraitController.GetCachedPortrait(1).PortraitSprite,
            HeadlessEngine.Visible("AvatarImage")!.Get<Picture>()!.Sprite
        );

        // Whatever she puts on, her picture does, too.
        Tap("MetaVisitIconController", "Card1/VisitButton", "CharacterEditScreen/Task3", "Option1", "MetaOptionApplyButton");
        Back();
        Assert.Same(
            Game.Master.AvatarPortraitController.GetCachedPortrait(1).PortraitSprite,
            HeadlessEngine.Visible("AvatarImage")!.Get<Picture>()!.Sprite
        );
        Crash();
        // Read after the crash, so both the chosen icon and the highest level already shown in the
        // popup must have been saved.
        Assert.Equal(("character_1", 2), (User.AvatarEntity!.SelectedAvatarIconID, User.AvatarEntity.LastShownAvatarIconLevel));
        Tap("AvatarButton", "character_orlan", "SaveButton");
        Assert.Equal("character_orlan", User.AvatarEntity.SelectedAvatarIconID);
        Assert.Same(
            Game.Master.AvatarPortraitController.GetCachedPortrait("character_orlan").PortraitSprite,
            HeadlessEngine.Visible("AvatarImage")!.Get<Picture>()!.Sprite
        );
    }

    [Fact]
    public void TheLastCharacterCanBeAnAvatarOnceHerMakeoverIsDone()
    {
        var last = Game.Master.MainBoardData.MetaData.MetaCharacterList.Count;
        // 99 is more than the ten tasks of a makeover, so none is left to do. No character follows
        // the last one, so her avatar can't depend on a next level being reached.
        Arrange(last, 99);
        Meta.WaitingNewCharacter = true;
        User.AvatarEntity!.LastShownAvatarIconLevel = last;

        Tap("AvatarButton");
        Game.Step(2);
        Tap($"character_{last}", "SaveButton");

        Assert.Equal($"character_{last}", User.AvatarEntity!.SelectedAvatarIconID);
    }

    [Fact]
    public void ThePortraitFollowsTheMakeoverAndABrokenFileIsMadeAnew()
    {
        Arrange(1, 0);
        // Taken before the first task is done, as the reference for both later comparisons: after
        // one task the file must differ, and the finished portrait must differ too.
        var before = DataFiles.ReadBytes(PortraitFile)!;
        Tap("TaskButton", "TaskDoneButton");
        Assert.NotEqual(before, DataFiles.ReadBytes(PortraitFile));
        Assert.Empty(User.AvatarEntity!.WaitingPortraitScreenShots);

        Arrange(2, 0);
        Game.Step(1);
        var finished = DataFiles.ReadBytes(PortraitFile)!;
        // The text is no PNG, so reopening can't load it. The portrait must be drawn again, both
        // in the cache and in the file, which is decoded below to prove it.
        DataFiles.WriteText(PortraitFile, "no picture");
        Game.Reopen();
        var portraits = Game.Master.AvatarPortraitController;
        Assert.NotNull(portraits.GetCachedPortrait(1).PortraitSprite);
        // Only who is still to come is shown as she will be.
        Assert.Equal([false, false, true], Enumerable.Range(1, 3).Select(level => portraits.GetCachedPortrait(level).IsDefault));
        Assert.NotNull(Sprite.FromPng(DataFiles.ReadBytes(PortraitFile)!));
        Assert.NotEqual(before, finished);
    }

    [Fact]
    public void ATypedNameIsCutCheckedAndKept()
    {
        Tap("AvatarButton", "UserNameInputField");
        // These are 22 characters and the limit is 20, so the last two are cut and
        // "Rosie-the-Riveter_19" remains.
        Keyboard.Queue("Rosie-the-Riveter_1943");
        Game.Step(0.1f);
        Game.PressKey(Key.Enter);
        Assert.False(Keyboard.WantsText);
        Tap("UserNameInputField");
        // This second edit puts an unsupported character into the name. The stored name must stay
        // the one entered first, even after SaveButton and a crash.
        Game.PressKey(Key.Backspace);
        Keyboard.Queue("!");
        Game.Step(0.1f);
        Tap("SaveButton");
        Crash();
        Assert.Equal("Rosie-the-Riveter_19", Game.Master.LeaderboardController.LeaderboardEntity.display_name);
    }

    /// <summary>The second is the name of a neighbour, who answers some frames later.</summary>
    [Theory]
    [InlineData("Anna M", "key_unsupported_chars")]
    [InlineData("Amara_Whisk", "key_username_already_taken")]
    public void ARefusedNameStaysInTheOpenProfileWithTheReason(string name, string reason)
    {
        Tap("AvatarButton", "character_jin", "UserNameInputField");
        Keyboard.Queue(name);
        Game.Step(0.1f);
        // The name check may take several frames, so threads are switched on just for the wait,
        // which ends when input is accepted again and the reason is visible.
        Game.HasThreads = true;
        Tap("SaveButton");
        Game.StepUntil(() => Game.TakesInput && Sees("Reason"), 60);
        Game.HasThreads = false;
        // Kept in a variable because the popup is closed further down, and its IsDestroyed flag is
        // read after that.
        var profile = PopupManager.GetActivePopup<AvatarPopup>()!;
        var field = profile.UserNameInputFieldController.UserNameInputField;
        // The avatar is stored although the name is refused: the two parts of the profile don't
        // depend on each other.
        Assert.Equal(
            (name, Localizer.Text(reason), "character_jin"),
            (field.Text, HeadlessEngine.Visible("Reason")!.GetInChildren<Label>()!.Text, User.AvatarEntity!.SelectedAvatarIconID)
        );

        // She may mend it, or leave it. Who leaves at once reads the reason all the same.
        Keyboard.Queue("-");
        Game.Step(0.1f);
        Assert.Equal($"{name}-", field.Text);
        Game.StepUntil(() => !Sees("Reason"), 1);
        Game.PressKey(Key.Backspace);
        Game.Tap("AvatarPopup/CloseButton");
        // With the popup gone, the reason has to arrive as a toast. The user keeps the temporary
        // name.
        Game.StepUntil(() => Toasts().Contains(Localizer.Text(reason)), 5);
        Assert.True(profile.IsDestroyed);
        Assert.True(Game.Master.LeaderboardController.HasTemporaryName);
    }

    private static IEnumerable<string> Toasts() =>
        Node.Root.GetAllInChildren<WarningText>(activeOnly: true).Select(toast => toast.Text.Text);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ThePromptTrimsTheNameAndStaysUntilItIsGood(bool withEnter)
    {
        var names = Game.Master.LeaderboardController;
        PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(names), byItself: true);
        Settle();
        // " J" trims to one letter, which is too short, so the popup stays open. Adding "o " makes
        // "Jo" after trimming, and the popup closes.
        foreach (var (typed, popup) in new[] { (" J", nameof(ChangeNamePopup)), ("o ", "none") })
        {
            Keyboard.Queue(typed);
            Game.Step(0.1f);
            if (withEnter)
                Game.PressKey(Key.Enter);
            else
                Tap("DoneButton");
            Settle();
            Assert.Equal(popup, Game.PopupName);
        }
        Assert.Equal("Jo", names.LeaderboardEntity.display_name);
    }
}
