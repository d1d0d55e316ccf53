using Tests.ScreensTests;

namespace Tests.CardAlbumTests;

/// <summary>A player on the board, in the middle of an album.</summary>
public abstract class AlbumTest : ScreenTest
{
    protected static CardCollectionHandler Album => CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!;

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
        HeadlessEngine.AlsoRun("CardAlbum");
        Arrange(user =>
        {
            user.Level = level;
            user.RemoveAllActiveRewards();
        });
        User.RemoveAllActiveRewards();
        if (isStarted)
            Album.StartCollection();
        Settle();
    }

    protected void Win(params string[] items)
    {
        foreach (var item in items)
            Game.CallCheat("SpawnItem", $"ItemSet={item.Split('_')[0]}", $"ItemLevel={item.Split('_')[1]}");
        Settle();
    }

    protected void OpenPack()
    {
        // A restart gives lost spawners back, on top of all.
        User.ActiveRewards.RemoveAll(reward => reward.SetID >= 10);
        Tap("RewardsController/Button");
        Assert.Equal(nameof(CardCollectionCardPackRewardPopup), Game.PopupName);
        Tap("BackClickButton");
    }

    protected void Kill()
    {
        Game.Kill();
        Game.Start();
        Settle();
        if (Game.ScreenName == "home")
            Tap("PlayButton");
    }

    protected static string Text(IEnumerable<CardCollectionCardViewInfo> cards) =>
        string.Join(' ', cards.Select(card => $"{card.CategoryID}_{card.ID} {card.StarCount}"));
}
