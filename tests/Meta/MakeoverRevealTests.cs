namespace Tests.MetaTests;

public class MakeoverRevealTests : MakeoverTestBase
{
    private const int LastTaskNumber = 10,
        GemsOfReveal = 8;
    private const string ChestPosition = "px:560,1500";

    [Fact]
    public void TheRevealOfAFinishedMakeoverGrantsItsRewardAtTheEndAndLeadsToTheNextCharacter()
    {
        StartMakeoverAt(1, 9);
        var gems = User.Gem;
        Tap("TaskButton", "PayButton");
        Assert.Equal(
            ("Poppy", LocalizedTexts.Get("key_char_visit_title_1")),
            (Home.RevealScene.CharacterNameText.Text, Home.RevealScene.EpisodeTitleText.Text)
        );
        Tap("ContinueButton");
        Assert.Equal(("Poppy", StartCoins), (Home.RevealScene.SocialPostNameText.Text, User.Coin));
        Assert.InRange(int.Parse(Home.RevealScene.LikeCountText.Text.Split(' ')[0]), 750, 2000);

        Tap("ContinueButton");
        PressEscape();
        Assert.Equal(nameof(MetaTasksPopup), Game.PopupName);
        var chest = PopupManager.FindActivePopup<MetaTasksPopup>()!.MakeoverChest;
        Assert.Equal(LocalizedTexts.Get("key_tap_to_open"), chest.TapText.Text);
        Tap(ChestPosition);
        Assert.Equal(LocalizedTexts.Get("key_taptocontinue"), chest.TapText.Text);
        Tap(ChestPosition);
        Assert.Equal((nameof(NewCharacterPopup), 1), (Game.PopupName, Meta.MetaLevel));
        var popup = PopupManager.FindActivePopup<NewCharacterPopup>()!;
        Assert.Equal(("Amara", true), (popup.NameText.Text, popup.StoryText.Text.StartsWith("Amara baked")));
        var guest = popup.CharacterFigure;
        Assert.True(guest is { IsFrozen: false } && guest.GetPlayback()!.IsLooping);

        Tap("UnlockButton");
        Assert.Equal(("none", "curlers"), (Game.PopupName, Heroine.GetWornVariant("hair-front")));
        Assert.Equal(("unhappy", "room-bakery"), (Heroine.GetPlayback()!.Name, ShownRoomName));
        Crash();
        Assert.Equal(2, Meta.MetaLevel);
        Assert.False(Meta.WaitingNewCharacter);
        Assert.Equal((StartCoins - GetTaskPrice(1, LastTaskNumber), gems + GemsOfReveal), (User.Coin, User.Gem));
    }

    [Fact]
    public void ACrashDuringTheRevealRepeatsItAndACrashAtTheChestGrantsItOnce()
    {
        StartMakeoverAt(1, 9);
        var gems = User.Gem;
        Tap("TaskButton", "PayButton", "ContinueButton");
        Crash();
        Assert.Equal((StartCoins, gems, false), (User.Coin, User.Gem, Meta.WaitingNewCharacter));

        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton");
        Crash();
        Tap("TaskButton", "UnlockButton");
        Assert.Equal((2, StartCoins - GetTaskPrice(1, LastTaskNumber), gems + GemsOfReveal), (Meta.MetaLevel, User.Coin, User.Gem));
    }

    [Fact]
    public void WithoutAChestTheSafeFliesToThePlayButtonBeforeTheNextCharacterAppears()
    {
        HeadlessEngine.EnableFeatures("Safe");
        HeadlessEngine.SetPaymentStoreOpen(isOpen: true);
        StartMakeoverAt(1, 9);
        Crash();
        SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore = true;
        Meta.BegunRewards = [new() { CharacterLevel = 1 }];
        Tap("TaskButton", "PayButton", "ContinueButton");
        Game.Tap("ContinueButton");
        Game.RunUntil(() => IsVisible("SafeFlyer"), 5);
        Game.RunUntil(() => !IsVisible("SafeFlyer"), 5);
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
    }

    [Fact]
    public void ExperienceFromTheRevealCanCompleteThePlayersLevel()
    {
        StartMakeoverAt(1, 9);
        var experience = new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = XpBars.GetCurrentLevel(User)!.TotalXP };
        Meta.BegunRewards =
        [
            new()
            {
                CharacterLevel = 1,
                TaskNo = LastTaskNumber,
                MetaCharacterReward = new() { Collectables = [experience] },
            },
        ];
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", ChestPosition);
        Game.Tap(ChestPosition);
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>(), 10);
        TapUntilLevelRises();
        WaitUntilIdle();
        Assert.Equal((2, nameof(NewCharacterPopup)), (User.Level, Game.PopupName));
    }

    [Fact]
    public void AfterTheLastCharacterThePlayerIsToldThatMoreWillCome()
    {
        var last = Game.Master.MainBoardData.MetaData.Characters.Count;
        StartMakeoverAt(last, 9);
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", ChestPosition, ChestPosition);
        Assert.Equal("none", Game.PopupName);
        Tap("TaskButton");
        Assert.Equal((nameof(MoreCharactersPopup), last), (Game.PopupName, Meta.MetaLevel));
        Tap("MoreCharactersPopup/GreenButton");
        Assert.Equal("none", Game.PopupName);
    }
}
