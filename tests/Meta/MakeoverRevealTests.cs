/*
 * Plays the end of a makeover through the screens: the last task is paid, the reveal runs, the
 * chest is opened and the next character introduces herself. The tests start with the last task
 * still open, and two small helpers lead them to the last page of the reveal and on to the chest.
 * From there they crash, leave or change the reward, and then compare coins, gems, level and open
 * popup with the values from before. The helpers must run in that order, because both tap a button
 * of the same name.
 */
using System.Globalization;

namespace Tests.MetaTests;

public class MakeoverRevealTests : MakeoverTestBase
{
    private const int CharacterLevelOfPoppy = 1;
    /// <summary>
    /// Task numbers count from 1. Starting with LastTaskNumber - 1 = 9 completed tasks makes the
    /// tenth the next one to pay, and paying it finishes the makeover.
    /// </summary>
    private const int LastTaskNumber = 10,
        GemRewardInChest = 8;
    /// <summary>
    /// A position instead of a name as in the other taps, so the taps depend on where the chest is
    /// drawn.
    /// </summary>
    private const string TreasureChestTapTarget = "px:560,1500";

    [Fact]
    public void AFinishedMakeoverIsRevealedThenItsChestIsOpenedAndThenTheNextCharacterAppears()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
        // Read after the start and before the payment, so that the end can check the difference
        // instead of a fixed amount.
        var gems = User.Gem;
        Tap("TaskButton", "PayButton");
        CheckRevealOfPoppy();
        Tap("ContinueButton");
        CheckSocialPostOfPoppy();
        // The price and the reward wait for the end of the reveal.
        Assert.Equal(InitialCoinCount, User.Coin);

        Tap("ContinueButton");
        // Escape must not close the popup while the chest in it is unopened, or the player would
        // miss the chest.
        PressEscape();
        Assert.Equal(nameof(MakeoverTaskPopup), Game.PopupName);
        OpenChest();
        // The level is still 1 while the next character introduces herself. It is expected to be 2
        // after the unlock button and the crash below.
        Assert.Equal(1, MakeoverSave.MetaLevel);
        CheckPopupOfAmara();

        Tap("UnlockButton");
        Assert.Equal("none", Game.PopupName);
        CheckAmaraWaitsInHerRoom();
        // The crash comes before the last checks, so they cover what was saved and not just what
        // was in memory.
        SimulateCrashAndGoHome();
        Assert.Equal(2, MakeoverSave.MetaLevel);
        Assert.False(MakeoverSave.WaitingNewCharacter);
        Assert.Equal(InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, LastTaskNumber), User.Coin);
        Assert.Equal(gems + GemRewardInChest, User.Gem);

        static void CheckRevealOfPoppy()
        {
            Assert.Equal("Poppy", HomeScreen.MakeoverTaskSequence.RevealController.CharacterNameText.Text);
            Assert.Equal(
                LocalizedTexts.Get("key_char_visit_title_1"),
                HomeScreen.MakeoverTaskSequence.RevealController.StoryTitleText.Text
            );
        }

        static void CheckSocialPostOfPoppy()
        {
            Assert.Equal("Poppy", HomeScreen.MakeoverTaskSequence.RevealController.SocialPostNameText.Text);
            // The count is the part before the first space. A text that starts with "1,234 " gives
            // "1,234", which AllowThousands and the invariant culture read as 1234, inside the
            // range from 750 to 2000.
            var likeCount = HomeScreen.MakeoverTaskSequence.RevealController.LikeCountText.Text.Split(' ')[0];
            Assert.InRange(int.Parse(likeCount, NumberStyles.AllowThousands, CultureInfo.InvariantCulture), 750, 2000);
        }

        void OpenChest()
        {
            // The same chest is kept for both taps: its hint changes from opening to continuing
            // after the first, and the second leads to the next character.
            var chest = PopupManager.FindActivePopup<MakeoverTaskPopup>()!.MakeoverChest;
            Assert.Equal(LocalizedTexts.Get("key_tap_to_open"), chest.TapText.Text);
            Tap(TreasureChestTapTarget);
            Assert.Equal(LocalizedTexts.Get("key_taptocontinue"), chest.TapText.Text);
            Tap(TreasureChestTapTarget);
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
            Assert.Equal("curlers", CurrentCharacterFigure.GetVariantWornInSlot("hair-front"));
            // Curlers and the unhappy clip show that none of her own tasks is done yet.
            Assert.Equal("unhappy", CurrentCharacterFigure.GetPlayback()!.ClipName);
        }
    }

    /// <summary>
    /// Opens the task popup, pays, and turns from the page with name and story to the one with the
    /// social post. The reveal has not ended then, so the payment is not final.
    /// </summary>
    private void PayLastTaskAndGoToLastPageOfReveal() => Tap("TaskButton", "PayButton", "ContinueButton");

    /// <summary>
    /// Ends the reveal. It works only on the last page, because on the first page the same button
    /// just turns the page.
    /// </summary>
    private void ContinueFromRevealToChest() => Tap("ContinueButton");

    [Fact]
    public void ACrashDuringTheRevealUndoesTheLastTaskAndItsPayment()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
        var gems = User.Gem;
        PayLastTaskAndGoToLastPageOfReveal();
        SimulateCrashAndGoHome();
        // The coins are complete again because the payment counts only from the end of the reveal.
        // Keeping the payment without the finished task would cost the player the price.
        Assert.Equal(InitialCoinCount, User.Coin);
        Assert.Equal(gems, User.Gem);
        Assert.False(MakeoverSave.WaitingNewCharacter);
    }

    [Fact]
    public void ACrashBeforeTheChestIsOpenedNeitherLosesNorRepeatsItsReward()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
        var gems = User.Gem;
        PayLastTaskAndGoToLastPageOfReveal();
        ContinueFromRevealToChest();
        SimulateCrashAndGoHome();
        // The next character introduces herself now, because the chest could not lead to her.
        Tap("UnlockButton");
        Assert.Equal(CharacterLevelOfPoppy + 1, MakeoverSave.MetaLevel);
        Assert.Equal(InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, LastTaskNumber), User.Coin);
        // The difference must be exactly 8: a lost reward would give 0 and a repeated one 16.
        Assert.Equal(gems + GemRewardInChest, User.Gem);
    }

    [Fact]
    public void IfThePlayerLeavesRightAfterTheChestTheNextCharacterIntroducesHerselfAtTheNextVisitAndOnlyOnce()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
        PayLastTaskAndGoToLastPageOfReveal();
        ContinueFromRevealToChest();
        Tap(TreasureChestTapTarget);
        // This tap is followed by a wait of its own, which stops as soon as the chest's popup has
        // closed. That leaves the moment in which the player can go to the board before the next
        // character appears.
        Game.Tap(TreasureChestTapTarget);
        Game.RunUntil(() => Game.PopupName == "none");
        Tap("PlayButton");
        Assert.Equal("board", Game.ScreenName);

        Tap("HomeButton");
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
        PressEscape();
        Tap("PlayButton");
        // The second return home shows that closing the introduction with Escape is enough for it
        // not to come back.
        Tap("HomeButton");
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void WithoutAChestTheGemSafeReminderIsShownBeforeTheNextCharacter()
    {
        const string GemSafeReminder = "SafeFlyer";
        EnableGemSafe();
        // A makeover without a reward has no chest, so the game shows the reminder of the gem safe.
        var emptyReward = new MakeoverTaskRewardConfig { CharacterLevel = CharacterLevelOfPoppy };
        // Without a MetaCharacterReward there is nothing to put into a chest.
        SetPoppysMakeoverReward(emptyReward);
        PayLastTaskAndGoToLastPageOfReveal();
        Game.Tap("ContinueButton");
        Game.RunUntil(() => IsVisible(GemSafeReminder), 5);
        // The reminder must appear and vanish again while no popup is open. Only after that may
        // the introduction come, so the two never cover each other.
        Game.RunUntil(() => !IsVisible(GemSafeReminder), 5);
        Assert.Equal("none", Game.PopupName);
        WaitUntilIdle();
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);

        void EnableGemSafe()
        {
            HeadlessGame.EnableGameFeatures("Safe");
            HeadlessGame.SetPaymentStoreEnabled(isEnabled: true);
            StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
            // The feature is enabled from the next start on.
            SimulateCrashAndGoHome();
            // Prevents the popup that introduces the safe.
            GemSafeHandler.SavedGemSafe.SeenPiggyBankInfoPopupBefore = true;
        }
    }

    [Fact]
    public void XPFromTheRevealCanCompleteThePlayersLevel()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: LastTaskNumber - 1);
        // The reward is the XP of the whole current level, so the level is completed no matter how
        // much XP the player already has.
        var xpOfWholeLevel = new ConfiguredCurrencyReward
        {
            Id = (int)CollectableType.XP,
            Quantity = XpBars.GetCurrentLevelRow(User)!.TotalXP,
        };
        SetPoppysMakeoverReward(
            new()
            {
                CharacterLevel = CharacterLevelOfPoppy,
                TaskNo = LastTaskNumber,
                MetaCharacterReward = new() { Collectables = [xpOfWholeLevel] },
            }
        );
        PayLastTaskAndGoToLastPageOfReveal();
        ContinueFromRevealToChest();
        // The first tap opens the chest, and the second collects its contents.
        Tap(TreasureChestTapTarget);
        Game.Tap(TreasureChestTapTarget);
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>(), 10);
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
        Assert.Equal(2, User.Level);
        Assert.Equal(nameof(NewCharacterPopup), Game.PopupName);
    }

    /// <summary>
    /// Replaces the rewards in the save and not in the balance config, because a makeover that has
    /// begun keeps its saved rewards. The list then holds this one entry, so call it after the
    /// makeover was started.
    /// </summary>
    private void SetPoppysMakeoverReward(MakeoverTaskRewardConfig reward) => MakeoverSave.BegunRewards = [reward];

    [Fact]
    public void AfterTheLastMakeoverTheTaskButtonOpensAMessageInsteadOfANewCharacter()
    {
        // Character levels count from 1, so the number of characters is also the level of the last
        // one.
        var lastCharacter = CurrentGame.MainBoardData.MakeoverData.Characters.Count;
        StartMakeoverAtTask(lastCharacter, completedTaskCount: LastTaskNumber - 1);
        PayLastTaskAndGoToLastPageOfReveal();
        ContinueFromRevealToChest();
        Tap(TreasureChestTapTarget, TreasureChestTapTarget);
        Assert.Equal("none", Game.PopupName);
        Tap("TaskButton");
        Assert.Equal(nameof(AllCharactersFinishedPopup), Game.PopupName);
        // No character follows, so the level stays where it is instead of rising by one.
        Assert.Equal(lastCharacter, MakeoverSave.MetaLevel);
        Tap("AllCharactersFinishedPopup/GreenButton");
        Assert.Equal("none", Game.PopupName);
    }
}
