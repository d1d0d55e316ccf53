/*
 * Brings the board screen into a state with a card album and offers the steps that album tests
 * share: winning items, opening the pack on top of the rewards and restarting after a crash.
 * SetUpAlbum comes first, because Album and AlbumSave read the current album without a null check.
 * Both look it up at each access, so after a restart they give the album that is current then.
 */
using Tests.ScreensTests;

namespace Tests.CardAlbumTests;

/// <summary>The base class of tests on the board screen during a card album.</summary>
public abstract class CardAlbumTestBase : ScreenTestBase
{
    protected static CardAlbum Album => CardAlbumManager.Current!.CurrentAlbum!;

    protected static CardCollectionAlbumEntity AlbumSave => Album.AlbumEntity;

    /// <summary>Includes the chests that replace packs and jokers.</summary>
    protected string[] WonCardPackAndJokerCodes =>
        [
            .. User
                .ActiveRewards.Where(reward => reward.SetID is < 10 or (> 600 and < 613))
                .Select(reward => $"{reward.SetID}_{reward.Level}"),
        ];

    protected void SetUpAlbum(int playerLevel = 12, bool isStarted = true)
    {
        HeadlessGame.EnableGameFeatures("CardAlbum");
        RestartWithChangedSave(user =>
        {
            user.Level = playerLevel;
            user.RemoveAllWonItems();
        });
        User.RemoveAllWonItems();
        if (isStarted)
            Album.StartAlbum();
        WaitUntilIdle();
    }

    protected void WinItems(params string[] itemCodes)
    {
        // An item code is the set and the level joined by an underscore, so 601_2 becomes
        // ItemSet=601 and ItemLevel=2.
        foreach (var item in itemCodes)
            Game.CallCheat("SpawnItem", $"ItemSet={item.Split('_')[0]}", $"ItemLevel={item.Split('_')[1]}");
        WaitUntilIdle();
    }

    protected void OpenWonCardPack()
    {
        // A restart puts lost spawners in front of the packs.
        User.ActiveRewards.RemoveAll(reward => reward.SetID >= 10);
        Tap("RewardsAreaController/Button");
        Assert.Equal(nameof(CardPackOpeningPopup), Game.PopupName);
        Tap("BackgroundButton");
    }

    protected void CrashAndReturnToBoard()
    {
        Game.SimulateCrash();
        Game.Start();
        WaitUntilIdle();
        // The new session may begin on the home screen, but the callers go on with the board.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
    }

    protected static string DescribeCards(IEnumerable<AlbumCard> cards) =>
        string.Join(' ', cards.Select(card => $"{card.PageId}_{card.ID} {card.StarCount}"));
}
