/*
 * Checks that the discovery box of a level is granted once, and that boxes of skipped levels can
 * be collected later.
 */
namespace RulesTests;

public sealed class DiscoveryBoxGranterTests : RulesTestBase
{
    private const int LevelWithFirstBox = 4,
        LevelWithThirdBox = 6;

    /// <summary>
    /// Every access builds a new granter, so earlier grants are recognised only through what is
    /// stored for the player.
    /// </summary>
    private static DiscoveryBoxGranter Granter => new(Player);

    [Fact]
    public void TheBoxOfALevelIsGrantedOnce()
    {
        Player.User.Level = LevelWithFirstBox;
        Assert.True(Granter.TryGrantBoxOfPlayerLevel());
        Assert.False(Granter.TryGrantBoxOfPlayerLevel());
        Assert.Single(Player.User.ActiveRewards);
        Assert.Empty(Granter.GrantMissedBoxes());
    }

    [Fact]
    public void APlayerWhoHasSkippedLevelsGetsTheirBoxesLater()
    {
        Player.User.Level = LevelWithThirdBox;
        // The box of level 6 itself is not among the two, so it can still be granted below.
        Assert.Equal(2, Granter.GrantMissedBoxes().Count);
        Assert.Equal(2, Player.User.ActiveRewards.Count);
        Assert.True(Granter.TryGrantBoxOfPlayerLevel());
    }
}
