/*
 * Brings a player into a running card album and gives the derived tests their steps: winning
 * packs, opening them and crashing the game. `Collect` has to come first, because it switches on
 * the feature on which `Album` and `Record` rely. `Win` then adds packs for `OpenPack` to open.
 */
using Tests.ScreensTests;

namespace Tests.CardAlbumTests;

/// <summary>A player on the board, in the middle of an album.</summary>
public abstract class AlbumTest : ScreenTest
{
    protected static CardAlbumHandler Album => CardAlbumManager.Current!.CurrentAlbum!;

    protected static CardCollectionAlbumEntity Record => Album.AlbumEntity;

    /// <summary>The packs and jokers that wait, or what stands in for them.</summary>
    protected string[] Won =>
        [
            .. User
                .ActiveRewards.Where(reward => reward.SetID is < 10 or (> 600 and < 613))
                .Select(reward => $"{reward.SetID}_{reward.Level}"),
        ];

    protected void Collect(int level = 12, bool isStarted = true)
    {
        HeadlessEngine.EnableFeatures("CardAlbum");
        Arrange(user =>
        {
            user.Level = level;
            user.RemoveAllWonItems();
        });
        // Won items are cleared once more after the arrangement, so that `Won` starts empty.
        User.RemoveAllWonItems();
        if (isStarted)
            Album.StartAlbum();
        Settle();
    }

    protected void Win(params string[] items)
    {
        // Each item is written as set and level: "5_2" asks for set 5 at level 2.
        foreach (var item in items)
            Game.CallCheat("SpawnItem", $"ItemSet={item.Split('_')[0]}", $"ItemLevel={item.Split('_')[1]}");
        Settle();
    }

    protected void OpenPack()
    {
        // A restart gives lost spawners back, on top of all.
        User.ActiveRewards.RemoveAll(reward => reward.SetID >= 10);
        Tap("RewardsAreaController/Button");
        Assert.Equal(nameof(CardPackOpeningPopup), Game.PopupName);
        Tap("BackgroundButton");
    }

    /// <summary>
    /// Only what was saved before the crash is left afterwards. The player ends up on the board,
    /// even if the game starts on the home screen.
    /// </summary>
    protected void Kill()
    {
        Game.SimulateCrash();
        Game.Start();
        Settle();
        if (Game.ScreenName == "home")
            Tap("PlayButton");
    }

    protected static string Text(IEnumerable<AlbumCardInfo> cards) =>
        string.Join(' ', cards.Select(card => $"{card.CategoryID}_{card.ID} {card.StarCount}"));
}
