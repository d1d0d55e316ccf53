/*
 * Follows the end of a makeover: the last task, the reveal show, the reward chest and the popup
 * that introduces the next character. Arrange leaves nine of ten tasks done, so one more task
 * starts the show, and each ContinueButton moves it one stage on. Payment falls between the show
 * and the chest, which is why the tests crash on both sides of it and compare coins and gems.
 */
namespace Tests.MetaTests;

public class RevealTests : MakeoverTest
{
    private const string Chest = "px:560,1500";

    [Fact]
    public void TheRevealIsPaidAtItsEndAndLeadsToTheNextCharacter()
    {
        Arrange(1, 9);
        var gems = User.Gem;
        Tap("TaskButton", "TaskDoneButton");
        Assert.Equal(
            ("Poppy", LocalizedTexts.Get("key_char_visit_title_1")),
            (Home.RevealScene.CharacterNameText.Text, Home.RevealScene.EpisodeTitleText.Text)
        );
        Tap("ContinueButton");
        // The purse is still full during the show, as the price of task 10 is taken when the show
        // ends.
        Assert.Equal(("Poppy", Purse), (Home.RevealScene.PostNameText.Text, User.Coin));
        // The label starts with the number, followed by a space and a word, so the first part
        // alone is parsed.
        Assert.InRange(int.Parse(Home.RevealScene.LikeCountText.Text.Split(' ')[0]), 750, 2000);

        Tap("ContinueButton");
        Back();
        Assert.Equal(nameof(MetaTasksPopup), Game.PopupName);
        var chest = PopupManager.GetActivePopup<MetaTasksPopup>()!.AutoOpeningChest;
        Assert.Equal(LocalizedTexts.Get("key_tap_to_open"), chest.TapText.Text);
        Tap(Chest);
        Assert.Equal(LocalizedTexts.Get("key_taptocontinue"), chest.TapText.Text);
        Tap(Chest);
        Assert.Equal((nameof(NewCharacterPopup), 1), (Game.PopupName, Meta.MetaLevel));
        var popup = PopupManager.GetActivePopup<NewCharacterPopup>()!;
        Assert.Equal(("Amara", true), (popup.NameText.Text, popup.StoryText.Text.StartsWith("Amara baked")));
        var guest = popup.Profile;
        Assert.True(guest is { Frozen: false } && guest.Current()!.Loop);

        Tap("UnlockButton");
        Assert.Equal(("none", "curlers"), (Game.PopupName, Heroine.Worn("hair-front")));
        Assert.Equal(("unhappy", "room-bakery"), (Heroine.Current()!.Name, RoomAtHome));
        Crash();
        // Read after a crash: the new level, the price of task 10 and the chest's 8 gems must all
        // be saved, and no character may still be waiting.
        Assert.Equal((2, false, Purse - PriceOf(1, 10), gems + 8), (Meta.MetaLevel, Meta.WaitingNewCharacter, User.Coin, User.Gem));
    }

    [Fact]
    public void ACrashInTheShowLeavesItToBeSeenAgainAndOneAtTheChestPaysOnce()
    {
        Arrange(1, 9);
        var gems = User.Gem;
        Tap("TaskButton", "TaskDoneButton", "ContinueButton");
        Crash();
        // A crash during the show leaves coins, gems and progress as they were, so the last task
        // can be done again.
        Assert.Equal((Purse, gems, false), (User.Coin, User.Gem, Meta.WaitingNewCharacter));

        Tap("TaskButton", "TaskDoneButton", "ContinueButton", "ContinueButton");
        Crash();
        // After the second crash the makeover is already paid, so TaskButton leads straight to the
        // new character. Price and gems must count once.
        Tap("TaskButton", "UnlockButton");
        Assert.Equal((2, Purse - PriceOf(1, 10), gems + 8), (Meta.MetaLevel, User.Coin, User.Gem));
    }

    [Fact]
    public void WhereNoChestOpensALittleSafeHopsToThePlayButtonBeforeTheNextCharacterKnocks()
    {
        HeadlessEngine.AlsoRun("Safe");
        HeadlessEngine.SetStore(isOpen: true);
        Arrange(1, 9);
        Crash();
        SafeHandler.Record.SeenPiggyBankInfoPopupBefore = true;
        // This record for character 1 holds no chest contents, so the show ends without a chest.
        Meta.BegunRewards = [new() { CharacterLevel = 1 }];
        Tap("TaskButton", "TaskDoneButton", "ContinueButton");
        Game.Tap("ContinueButton");
        Game.StepUntil(() => Sees("SafeFlyer"), 5);
        Game.StepUntil(() => !Sees("SafeFlyer"), 5);
        // The flyer has just vanished and no popup is open yet: the new character must wait until
        // the safe has landed.
        Assert.Equal("none", Game.PopupName);
        Settle();
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
    }

    [Fact]
    public void ItsExperienceMayCompleteTheLevel()
    {
        Arrange(1, 9);
        // The amount is all the experience that the current level needs, so the level rises
        // whatever progress was there.
        var experience = new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = XpBars.CurrentLevel(User)!.TotalXP };
        Meta.BegunRewards =
        [
            new()
            {
                CharacterLevel = 1,
                TaskNo = 10,
                MetaCharacterReward = new() { Collectables = [experience] },
            },
        ];
        Tap("TaskButton", "TaskDoneButton", "ContinueButton", "ContinueButton", Chest);
        Game.Tap(Chest);
        Game.StepUntil(() => PopupManager.IsPopupActive<RewardsShowAreaPopup>(), 10);
        TapUntilLevelRises();
        Settle();
        Assert.Equal((2, nameof(NewCharacterPopup)), (User.Level, Game.PopupName));
    }

    [Fact]
    public void AfterTheLastCharacterNobodyKnocks()
    {
        var last = Game.Master.MainBoardData.MetaData.MetaCharacterList.Count;
        Arrange(last, 9);
        Tap("TaskButton", "TaskDoneButton", "ContinueButton", "ContinueButton", Chest, Chest);
        Assert.Equal("none", Game.PopupName);
        Tap("TaskButton");
        // The level stays at the last character, and TaskButton now opens a popup saying that more
        // are to come.
        Assert.Equal((nameof(MoreCharactersPopup), last), (Game.PopupName, Meta.MetaLevel));
        Tap("MoreCharactersPopup/GreenButton");
        Assert.Equal("none", Game.PopupName);
    }
}
