/*
 * Checks that rendering a new sprite into a full cache removes the sprites that were not drawn for
 * a minute, keeps a recently drawn one and brings the cache back under its limit. The engine clock
 * is moved forward to let the sprites age.
 */
namespace Tests.EngineTests;

public sealed class SpriteMemoryTests : EngineTestBase
{
    private const float PixelsPerPointThatFillsCache = 10;

    /// <summary>
    /// The shift multiplies by 1024 * 1024, which gives 50,331,648 bytes.
    /// </summary>
    private const long MaxCachedBytes = 48 << 20;

    /// <summary>
    /// GetFiles guarantees no order, so the paths are sorted to get the same 30 sprites in each
    /// run.
    /// </summary>
    private static readonly string[] ItemSpriteNames =
    [
        .. Directory
            .GetFiles(Path.Combine(Assets.ArtFolder, "items"))
            .Order()
            .Take(30)
            .Select(path => $"items/{Path.GetFileNameWithoutExtension(path)}"),
    ];

    /// <summary>Old sprites were not drawn for a minute.</summary>
    [Fact]
    public void AFullCacheRemovesOnlyOldSpritesWhenANewSpriteIsRendered()
    {
        // Another test may have rendered the sprites in a higher resolution.
        Sprite.RemoveFromCache([.. ItemSpriteNames.Select(item => $"{ContentPacks.ArtFolderPrefix}{item}.svg")]);
        var imageBeforeRemoval = Sprite.Get(ItemSpriteNames[0]).GetImage(PixelsPerPointThatFillsCache).EncodePng();

        AssertOldSpritesAreRemovedWhenAnotherIsRendered("coin");
        // The second round needs another sprite, because "coin" may still be cached and would then
        // not be rendered.
        AssertOldSpritesAreRemovedWhenAnotherIsRendered("gem");

        void AssertOldSpritesAreRemovedWhenAnotherIsRendered(string newSprite)
        {
            foreach (var item in ItemSpriteNames)
                Sprite.Get(item).GetImage(PixelsPerPointThatFillsCache);
            // The 30 sprites have to fill the cache, or nothing would need to be removed.
            Assert.InRange(Sprite.TotalCachedByteCount, MaxCachedBytes, long.MaxValue);
            Engine.RunFor(50);
            // This sprite is only 11 seconds old when the new one is rendered.
            var recentlyDrawn = Sprite.Get(ItemSpriteNames[1]).GetImage(PixelsPerPointThatFillsCache);
            // Now the other sprites have not been drawn for 61 seconds.
            Engine.RunFor(11);
            Sprite.Get(newSprite).GetImage(PixelsPerPointThatFillsCache);

            // Rendering the sprite again would create another object, so the same reference shows
            // that it stayed in the cache.
            Assert.True(ReferenceEquals(recentlyDrawn, Sprite.Get(ItemSpriteNames[1]).GetImage(PixelsPerPointThatFillsCache)));
            Assert.InRange(Sprite.TotalCachedByteCount, 0, MaxCachedBytes);
            // This comes after the check of the size, because it renders a removed sprite again
            // and so fills the cache.
            Assert.Equal(imageBeforeRemoval, Sprite.Get(ItemSpriteNames[0]).GetImage(PixelsPerPointThatFillsCache).EncodePng());
        }
    }
}
