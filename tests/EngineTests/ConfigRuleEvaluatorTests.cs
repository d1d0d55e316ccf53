/*
 * Checks the rules by which a remote configuration picks players: conditions on their attributes,
 * the text hash, and the choice of an experiment variation. Conditions and attributes are written
 * as JSON texts, and one helper parses both and compares the verdict with the expected one. The
 * experiment tests go through a second helper, which turns coverage and weights into hash ranges
 * and then looks up the player's hash in them. The evaluator is called only through static
 * methods, so no engine is needed.
 */
using Newtonsoft.Json.Linq;

namespace Tests.EngineTests;

public sealed class ConfigRuleEvaluatorTests
{
    /// <summary>
    /// The first text is the condition, the second the player's attributes. Json.NET accepts names
    /// without quotation marks and texts in single ones, which keeps the cases short.
    /// </summary>
    [Theory]
    [InlineData("{country: 'TR'}", "{country: 'TR'}", true)]
    [InlineData("{country: 'TR'}", "{country: 'tr'}", false)]
    // Whole numbers never equal decimal numbers.
    [InlineData("{level: 1}", "{level: 1.0}", false)]
    [InlineData("{level: {$eq: 1}}", "{level: 1.0}", false)]
    // "$eq" cannot compare lists.
    [InlineData("{tags: {$eq: ['a']}}", "{tags: ['a']}", false)]
    // A member of an object can be named by its path.
    [InlineData("{'a.b': 2}", "{a: {b: 2}}", true)]
    [InlineData("{a: {b: 2}}", "{a: {b: 2}}", true)]
    public void AValueInAConditionMustEqualThePlayersAttribute(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>
    /// Operators in one object must all be met. Level 10 passes "$gte: 10" and "$lt: 20", because
    /// the lower limit is inclusive, while level 20 fails because the upper limit is exclusive.
    /// </summary>
    [Theory]
    [InlineData("{level: {$lte: 10}}", "{level: 10}", true)]
    [InlineData("{level: {$gte: 10, $lt: 20}}", "{level: 10}", true)]
    [InlineData("{level: {$gte: 10, $lt: 20}}", "{level: 20}", false)]
    public void AConditionCanLimitANumber(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>The values are compared as texts.</summary>
    [Theory]
    [InlineData("{level: {$in: ['5']}}", "{level: 5}", true)]
    [InlineData("{level: {$in: ['5']}}", "{level: 55}", false)]
    [InlineData("{country: {$nin: ['TR']}}", "{country: 'TR'}", false)]
    // Without a list, "$in" and "$nin" are never met.
    [InlineData("{country: {$nin: 'TR'}}", "{country: 'DE'}", false)]
    public void AConditionCanListAllowedOrForbiddenValues(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>
    /// A missing attribute behaves like null: it differs from 1, equals null and is in no list. It
    /// has no order and no text, so "$lt" fails, and so does the empty pattern, although that would
    /// match any text. An empty condition object demands nothing and is met.
    /// </summary>
    [Theory]
    [InlineData("{level: {$ne: 1}}", "{}", true)]
    [InlineData("{level: null}", "{}", true)]
    [InlineData("{country: {$nin: ['TR']}}", "{}", true)]
    [InlineData("{level: {$lt: 20}}", "{}", false)]
    [InlineData("{name: {$regex: ''}}", "{}", false)]
    [InlineData("{level: {$exists: false}}", "{level: null}", true)]
    [InlineData("{level: {}}", "{}", true)]
    public void AMissingAttributeMeetsOnlyConditionsThatNeedNoValue(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>
    /// An empty "$or" is met although no alternative holds, and an empty "$nor" is its opposite, so
    /// it is not met. Code that simply searches for a matching alternative would get both wrong.
    /// </summary>
    [Theory]
    [InlineData("{$or: []}", "{}", true)]
    [InlineData("{$nor: [{a: 1}]}", "{a: 2}", true)]
    [InlineData("{$nor: []}", "{}", false)]
    [InlineData("{$and: [{a: 1}, {b: 1}]}", "{a: 1, b: 1}", true)]
    [InlineData("{$and: [{a: 1}, {b: 1}]}", "{a: 1}", false)]
    [InlineData("{$not: {a: 1}}", "{a: 2}", true)]
    // Conditions beside "$or" are ignored.
    [InlineData("{level: 5, $or: [{level: 1}]}", "{level: 1}", true)]
    public void ConditionsCanBeCombinedWithAndOrAndNot(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>
    /// "$all" ignores the order of the list and further elements. "$size" takes a number or another
    /// condition: 3 elements are not more than 3. For "$elemMatch" one element is enough, and its
    /// condition may name members of objects or apply operators to plain values, as 9 &gt; 8 does.
    /// </summary>
    [Theory]
    [InlineData("{tags: {$all: ['a', 'b']}}", "{tags: ['b', 'c', 'a']}", true)]
    [InlineData("{tags: {$all: ['a', 'b']}}", "{tags: ['a']}", false)]
    [InlineData("{tags: {$all: ['a']}}", "{tags: ['a']}", true)]
    [InlineData("{tags: {$size: 3}}", "{tags: [1, 2, 3]}", true)]
    [InlineData("{tags: {$size: {$gt: 3}}}", "{tags: [1, 2, 3]}", false)]
    [InlineData("{items: {$elemMatch: {id: 3}}}", "{items: [{id: 1}, {id: 3}]}", true)]
    [InlineData("{scores: {$elemMatch: {$gt: 8}}}", "{scores: [2, 9]}", true)]
    [InlineData("{scores: {$elemMatch: {$gt: 8}}}", "{scores: [2, 8]}", false)]
    public void AConditionCanCheckTheElementsOfAList(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    [Theory]
    [InlineData("{level: {$type: 'number'}}", "{level: 3.5}", true)]
    [InlineData("{name: {$regex: '^Jo'}}", "{name: 'John'}", true)]
    public void AConditionCanCheckTheTypeAndThePatternOfAnAttribute(string condition, string attributes, bool isMet) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet);

    /// <summary>
    /// In the first case the attribute is the very text of the pattern, yet "(" is no valid regular
    /// expression. Both cases must end in false, not in an exception, so that one bad rule cannot
    /// interrupt the caller.
    /// </summary>
    [Theory]
    [InlineData("{name: {$regex: '('}}", "{name: '('}")]
    [InlineData("{level: {$near: 1}}", "{level: 1}")]
    public void AConditionWithAnInvalidPatternOrOperatorIsNeverMet(string condition, string attributes) =>
        AssertWhetherPlayerMeetsCondition(condition, attributes, isMet: false);

    /// <summary>
    /// MeetsCondition takes the attributes first and the condition second, the reverse of the order
    /// in the test data. Both are JObject, so the compiler would not notice a swap.
    /// </summary>
    private static void AssertWhetherPlayerMeetsCondition(string condition, string playerAttributes, bool isMet) =>
        Assert.Equal(isMet, ConfigRuleEvaluator.MeetsCondition(JObject.Parse(playerAttributes), JObject.Parse(condition)));

    /// <summary>Known values of the 32-bit FNV-1a hash.</summary>
    [Theory]
    [InlineData("a", 3826002220)]
    [InlineData("abc", 440920331)]
    // In UTF-8, this letter would be two bytes, with another hash.
    [InlineData("é", 1812687940)]
    public void TheHashOfATextIsCalculatedFromItsSixteenBitCharacters(string text, uint expectedHash) =>
        Assert.Equal(expectedHash, ConfigRuleEvaluator.GetFnv1aHash(text));

    /// <summary>
    /// A variation is identified by its position in the list of weights, starting at 0. The value
    /// -1 says that the player takes no part in the experiment.
    /// </summary>
    private const int IdForNoVariation = -1,
        FirstVariationId = 0,
        SecondVariationId = 1;

    /// <summary>
    /// The first variation covers the hashes from 0 up to 0.5 without the end, so a hash of exactly
    /// 0.5 already belongs to the second.
    /// </summary>
    [Fact]
    public void ThePlayersHashSelectsAVariationByItsWeight() =>
        Assert.Equal(SecondVariationId, FindExperimentVariationId(playerHash: 0.5, coverage: 1, firstWeight: 0.5, secondWeight: 0.5));

    /// <summary>The variations cover the hashes from 0 to 0.25 and from 0.5 to 0.75.</summary>
    [Theory]
    [InlineData(0.3, IdForNoVariation)]
    [InlineData(0.6, SecondVariationId)]
    public void HalfCoverageIncludesHalfThePlayersOfEachVariation(double playerHash, int expectedVariation) =>
        Assert.Equal(expectedVariation, FindExperimentVariationId(playerHash, coverage: 0.5, firstWeight: 0.5, secondWeight: 0.5));

    /// <summary>With equal weights, the first variation ends at 0.5.</summary>
    [Theory]
    [InlineData(0.3, 0.3)]
    [InlineData(0.2, 0.81)]
    public void WeightsWhoseSumIsNotOneAreReplacedByEqualWeights(double firstWeight, double secondWeight) =>
        Assert.Equal(FirstVariationId, FindExperimentVariationId(playerHash: 0.4, coverage: 1, firstWeight, secondWeight));

    /// <summary>With equal weights, a player with the hash 0.4 would get the first variation.</summary>
    [Fact]
    public void TheSumOfTheWeightsMayDifferFromOneByLessThanOnePercent() =>
        Assert.Equal(SecondVariationId, FindExperimentVariationId(playerHash: 0.4, coverage: 1, firstWeight: 0.2, secondWeight: 0.8099));

    /// <summary>
    /// A range starts at the sum of the weights before it, and its length is its weight times the
    /// coverage. With coverage 0.5 and equal weights, 0.3 falls into the gap between 0.25 and 0.5.
    /// Weights 0.2 and 0.81 add up to 1.01 and are replaced, so 0.4 is in the first range; 0.2 and
    /// 0.8099 are kept, so the second range starts at 0.2 and contains 0.4.
    /// </summary>
    private static int FindExperimentVariationId(double playerHash, double coverage, double firstWeight, double secondWeight) =>
        ConfigRuleEvaluator.FindVariationId(
            playerHash,
            ConfigRuleEvaluator.GetVariationHashRanges(2, coverage, [firstWeight, secondWeight])
        );
}
