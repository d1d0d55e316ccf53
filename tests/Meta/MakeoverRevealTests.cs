namespace Tests.MetaTests;

public class MakeoverRevealTests : MakeoverTestBase
{
    /// <summary>The first character.</summary>
    private const int Poppy = 1;
    private const int LastTaskNumber = 10,
        GemsOfReveal = 8;
    private const string ChestPosition = "px:560,1500";

    [Fact]
    public void AFinishedMakeoverIsRevealedThenItsChestIsOpenedAndThenTheNextCharacterAppears()
    {
        StartMakeoverAt(Poppy, tasksDone: 9);
        var gems = User.Gem;
        Tap("TaskButton", "PayButton");
        CheckRevealOfPoppy();
        Tap("ContinueButton");
        CheckSocialPostOfPoppy();
        // Neither the price nor the reward is booked before the end of the reveal.
        Assert.Equal(StartCoins, User.Coin);

        Tap("ContinueButton");
        PressEscape();
        Assert.Equal(nameof(MetaTasksPopup), Game.PopupName);
        OpenChest();
        Assert.Equal(1, Meta.MetaLevel);
        CheckPopupOfAmara();

        Tap("UnlockButton");
        Assert.Equal("none", Game.PopupName);
        CheckAmaraWaitsInHerRoom();
        Crash();
        Assert.Equal(2, Meta.MetaLevel);
        Assert.False(Meta.WaitingNewCharacter);
        Assert.Equal(StartCoins - GetTaskPrice(Poppy, LastTaskNumber), User.Coin);
        Assert.Equal(gems + GemsOfReveal, User.Gem);

        static void CheckRevealOfPoppy()
        {
            Assert.Equal("Poppy", Home.RevealScene.CharacterNameText.Text);
            Assert.Equal(LocalizedTexts.Get("key_char_visit_title_1"), Home.RevealScene.EpisodeTitleText.Text);
        }

        static void CheckSocialPostOfPoppy()
        {
            Assert.Equal("Poppy", Home.RevealScene.SocialPostNameText.Text);
            Assert.InRange(int.Parse(Home.RevealScene.LikeCountText.Text.Split(' ')[0]), 750, 2000);
        }

        void OpenChest()
        {
            var chest = PopupManager.FindActivePopup<MetaTasksPopup>()!.MakeoverChest;
            Assert.Equal(LocalizedTexts.Get("key_tap_to_open"), chest.TapText.Text);
            Tap(ChestPosition);
            Assert.Equal(LocalizedTexts.Get("key_taptocontinue"), chest.TapText.Text);
            Tap(ChestPosition);
        }

        void CheckPopupOfAmara()
        {
            Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
            var popup = PopupManager.FindActivePopup<NewCharacterPopup>()!;
            Assert.Equal("Amara", popup.NameText.Text);
            Assert.StartsWith("Amara baked", popup.StoryText.Text);
            Assert.False(popup.CharacterFigure.IsFrozen);
            Assert.True(popup.CharacterFigure.GetPlayback()!.IsLooping);
        }

        void CheckAmaraWaitsInHerRoom()
        {
            Assert.Equal("room-bakery", ShownRoomName);
            Assert.Equal("curlers", Heroine.GetWornVariant("hair-front"));
            Assert.Equal("unhappy", Heroine.GetPlayback()!.Name);
        }
    }

    [Fact]
    public void AfterACrashDuringTheRevealTheLastTaskIsNotDoneAndNotPaid()
    {
        StartMakeoverAt(Poppy, tasksDone: 9);
        var gems = User.Gem;
        Tap("TaskButton", "PayButton", "ContinueButton");
        Crash();
        Assert.Equal(StartCoins, User.Coin);
        Assert.Equal(gems, User.Gem);
        Assert.False(Meta.WaitingNewCharacter);
    }

    [Fact]
    public void AfterACrashAtTheChestItsRewardIsGrantedOnce()
    {
        StartMakeoverAt(Poppy, tasksDone: 9);
        var gems = User.Gem;
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton");
        Crash();
        Tap("TaskButton", "UnlockButton");
        Assert.Equal(2, Meta.MetaLevel);
        Assert.Equal(StartCoins - GetTaskPrice(Poppy, LastTaskNumber), User.Coin);
        Assert.Equal(gems + GemsOfReveal, User.Gem);
    }

    [Fact]
    public void WithoutAChestTheSafeFliesToThePlayButtonBeforeTheNextCharacterAppears()
    {
        EnableSafe();
        SetRewardOfPoppysMakeover(new() { CharacterLevel = Poppy });
        Tap("TaskButton", "PayButton", "ContinueButton");
        Game.Tap("ContinueButton");
        Game.RunUntil(() => IsVisible("SafeFlyer"), 5);
        Game.RunUntil(() => !IsVisible("SafeFlyer"), 5);
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);

        void EnableSafe()
        {
            HeadlessEngine.EnableFeatures("Safe");
            HeadlessEngine.SetPaymentStoreOpen(isOpen: true);
            StartMakeoverAt(Poppy, tasksDone: 9);
            // The feature is enabled from the next start on.
            Crash();
            SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore = true;
        }
    }

    [Fact]
    public void XPFromTheRevealCanCompleteThePlayersLevel()
    {
        StartMakeoverAt(Poppy, tasksDone: 9);
        var xpOfWholeLevel = new GameCollectableReward { Id = (int)CollectableType.XP, Quantity = XpBars.GetCurrentLevel(User)!.TotalXP };
        SetRewardOfPoppysMakeover(
            new()
            {
                CharacterLevel = Poppy,
                TaskNo = LastTaskNumber,
                MetaCharacterReward = new() { Collectables = [xpOfWholeLevel] },
            }
        );
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", ChestPosition);
        Game.Tap(ChestPosition);
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>(), 10);
        TapUntilLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
    }

    private void SetRewardOfPoppysMakeover(MetaRewardConfig reward) => Meta.BegunRewards = [reward];

    [Fact]
    public void AfterTheLastCharacterThePlayerIsToldThatMoreWillCome()
    {
        var lastCharacter = Game.Master.MainBoardData.MetaData.Characters.Count;
        StartMakeoverAt(lastCharacter, tasksDone: 9);
        Tap("TaskButton", "PayButton", "ContinueButton", "ContinueButton", ChestPosition, ChestPosition);
        Assert.Equal("none", Game.PopupName);
        Tap("TaskButton");
        Assert.Equal(nameof(MoreCharactersPopup), Game.PopupName);
        Assert.Equal(lastCharacter, Meta.MetaLevel);
        Tap("MoreCharactersPopup/GreenButton");
        Assert.Equal("none", Game.PopupName);
    }
}
