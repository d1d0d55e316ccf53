namespace Tests.EngineTests;

public sealed class SpriteMemoryTests : EngineTestBase
{
    private const float PixelsPerPointThatFillsCache = 10;

    private const long MaxCachedBytes = 48 << 20;

    private static readonly string[] ItemSpriteNames =
    [
        .. Directory
            .GetFiles(Path.Combine(Assets.ArtFolder, "items"))
            .Order()
            .Take(30)
            .Select(path => $"items/{Path.GetFileNameWithoutExtension(path)}"),
    ];

    /// <summary>Old sprites are those that were not drawn for a minute.</summary>
    [Fact]
    public void AFullCacheRemovesOnlyOldSpritesWhenANewSpriteIsRendered()
    {
        // Another test may have rendered the sprites in a higher resolution, so they are removed from the cache.
        Sprite.RemoveFromCache([.. ItemSpriteNames.Select(item => $"{ContentPacks.ArtFolderPrefix}{item}.svg")]);
        var imageBeforeRemoval = Sprite.Get(ItemSpriteNames[0]).GetImage(PixelsPerPointThatFillsCache).EncodePng();

        AssertOldSpritesAreRemovedWhenAnotherIsRendered("coin");
        // The removed sprites are rendered again, and removed a second time.
        AssertOldSpritesAreRemovedWhenAnotherIsRendered("gem");

        void AssertOldSpritesAreRemovedWhenAnotherIsRendered(string newSprite)
        {
            foreach (var item in ItemSpriteNames)
                Sprite.Get(item).GetImage(PixelsPerPointThatFillsCache);
            // The cache is full.
            Assert.InRange(Sprite.TotalCachedBytes, MaxCachedBytes, long.MaxValue);
            Engine.RunFor(50);
            var recentlyDrawn = Sprite.Get(ItemSpriteNames[1]).GetImage(PixelsPerPointThatFillsCache);
            // After this wait, the other sprites have not been drawn for 61 seconds.
            Engine.RunFor(11);
            Sprite.Get(newSprite).GetImage(PixelsPerPointThatFillsCache);

            // The sprite that was drawn 11 seconds ago is still in the cache.
            Assert.True(ReferenceEquals(recentlyDrawn, Sprite.Get(ItemSpriteNames[1]).GetImage(PixelsPerPointThatFillsCache)));
            Assert.InRange(Sprite.TotalCachedBytes, 0, MaxCachedBytes);
            // A removed sprite looks the same when it is rendered again.
            Assert.Equal(imageBeforeRemoval, Sprite.Get(ItemSpriteNames[0]).GetImage(PixelsPerPointThatFillsCache).EncodePng());
        }
    }
}
