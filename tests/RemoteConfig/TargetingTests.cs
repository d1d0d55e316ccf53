/*
 * Tests the pure functions that decide who gets a feature: matching a condition with attributes,
 * hashing a text, and turning a position into a variation. They need neither a game nor content,
 * so each case stands alone.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class TargetingTests
{
    /// <summary>
    /// The cases give the condition first, but EvaluateCondition takes the attributes first.
    /// Equality is strict about number types (1 is not 1.0), while $in matches '5' with 5. A
    /// missing attribute equals null, satisfies $ne and $nin, and fails $lt. A non-empty $or
    /// decides alone, so level 5 beside it is ignored. An unknown operator or a broken pattern
    /// gives false and no exception.
    /// </summary>
    [Theory]
    [InlineData("{country: 'TR'}", "{country: 'TR'}", true)]
    [InlineData("{country: 'TR'}", "{country: 'tr'}", false)]
    [InlineData("{level: 1}", "{level: 1.0}", false)]
    [InlineData("{level: {$eq: 1}}", "{level: 1.0}", false)]
    [InlineData("{tags: {$eq: ['a']}}", "{tags: ['a']}", false)]
    [InlineData("{level: {$ne: 1}}", "{}", true)]
    [InlineData("{level: null}", "{}", true)]
    [InlineData("{'a.b': 2}", "{a: {b: 2}}", true)]
    [InlineData("{a: {b: 2}}", "{a: {b: 2}}", true)]
    [InlineData("{level: {$in: ['5']}}", "{level: 5}", true)]
    [InlineData("{level: {$in: ['5']}}", "{level: 55}", false)]
    [InlineData("{country: {$nin: ['TR']}}", "{}", true)]
    [InlineData("{country: {$nin: ['TR']}}", "{country: 'TR'}", false)]
    [InlineData("{country: {$nin: 'TR'}}", "{country: 'DE'}", false)]
    [InlineData("{level: {$lte: 10}}", "{level: 10}", true)]
    [InlineData("{level: {$gte: 10, $lt: 20}}", "{level: 10}", true)]
    [InlineData("{level: {$gte: 10, $lt: 20}}", "{level: 20}", false)]
    [InlineData("{level: {$lt: 20}}", "{}", false)]
    [InlineData("{$or: []}", "{}", true)]
    [InlineData("{$nor: [{a: 1}]}", "{a: 2}", true)]
    [InlineData("{$nor: []}", "{}", false)]
    [InlineData("{$and: [{a: 1}, {b: 1}]}", "{a: 1, b: 1}", true)]
    [InlineData("{$and: [{a: 1}, {b: 1}]}", "{a: 1}", false)]
    [InlineData("{$not: {a: 1}}", "{a: 2}", true)]
    [InlineData("{level: 5, $or: [{level: 1}]}", "{level: 1}", true)]
    [InlineData("{tags: {$all: ['a', 'b']}}", "{tags: ['b', 'c', 'a']}", true)]
    [InlineData("{tags: {$all: ['a', 'b']}}", "{tags: ['a']}", false)]
    [InlineData("{tags: {$all: ['a']}}", "{tags: ['a']}", true)]
    [InlineData("{tags: {$size: 3}}", "{tags: [1, 2, 3]}", true)]
    [InlineData("{tags: {$size: {$gt: 3}}}", "{tags: [1, 2, 3]}", false)]
    [InlineData("{level: {$exists: false}}", "{level: null}", true)]
    [InlineData("{level: {$type: 'number'}}", "{level: 3.5}", true)]
    [InlineData("{name: {$regex: '^Jo'}}", "{name: 'John'}", true)]
    [InlineData("{name: {$regex: ''}}", "{}", false)]
    [InlineData("{name: {$regex: '('}}", "{name: '('}", false)]
    [InlineData("{items: {$elemMatch: {id: 3}}}", "{items: [{id: 1}, {id: 3}]}", true)]
    [InlineData("{scores: {$elemMatch: {$gt: 8}}}", "{scores: [2, 9]}", true)]
    [InlineData("{scores: {$elemMatch: {$gt: 8}}}", "{scores: [2, 8]}", false)]
    [InlineData("{level: {$near: 1}}", "{level: 1}", false)]
    [InlineData("{level: {}}", "{}", true)]
    public void AConditionIsComparedWithThePlayersAttributes(string condition, string attributes, bool isMet) =>
        Assert.Equal(isMet, TargetingUtilities.EvaluateCondition(JObject.Parse(attributes), JObject.Parse(condition)));

    /// <summary>
    /// FNV-1a mixes in one unit at a time. "é" is the single unit 233 here, whereas its two UTF-8
    /// bytes would give another hash.
    /// </summary>
    [Theory]
    [InlineData("a", 3826002220)]
    [InlineData("abc", 440920331)]
    [InlineData("é", 1812687940)]
    public void TheHashOfATextIsCalculatedFromItsSixteenBitCharacters(string text, uint hash) =>
        Assert.Equal(hash, TargetingUtilities.GetFnv1aHash(text));

    /// <summary>
    /// Coverage shrinks each range but keeps its start: at 0.5, two halves become 0 to 0.25 and 0.5
    /// to 0.75, so 0.3 falls into the gap and gives -1. A start belongs to its range, so 0.5 gives
    /// 1. Weights that add up to 0.6 or 1.01 are replaced by equal ones, which puts 0.4 into
    /// variation 0; a sum of 1.0099 is still accepted, and 0.4 is past 0.2.
    /// </summary>
    [Theory]
    [InlineData(0.5, 0.5, 0.5, 0.3, -1)]
    [InlineData(0.5, 0.5, 0.5, 0.6, 1)]
    [InlineData(1, 0.5, 0.5, 0.5, 1)]
    [InlineData(1, 0.3, 0.3, 0.4, 0)]
    [InlineData(1, 0.2, 0.8099, 0.4, 1)]
    [InlineData(1, 0.2, 0.81, 0.4, 0)]
    public void ThePlayersPositionWithinTheWeightsDecidesTheVariation(
        double coverage,
        double first,
        double second,
        double position,
        int variation
    ) =>
        Assert.Equal(
            variation,
            TargetingUtilities.ChooseVariation(position, TargetingUtilities.GetBucketRanges(2, coverage, [first, second]))
        );
}
